// The digital lines that a task uses on one board, by subdevice: a group of lines with one static primitive.
#pragma once

#include "platform/qvfuxp/tDigDeviceCapabilities.h"

#include <memory>

namespace nQVFUX100 {
class tSubdeviceNode;

class tDeviceNode : public virtual tObject { // boards keep here what concerns all their lines
public:
    QV_OBJECT(tDeviceNode, tObject)
    explicit tDeviceNode(tStatus2&) {}
};

class tLineNode : public virtual tObject {
public:
    QV_OBJECT(tLineNode, tObject)
    tLineNode(u32 line, tSubdeviceNode* subdevice, tStatus2&) : line(line), subdevice(subdevice) {}
    u32 getLineNumber() const { return line; }
    tSubdeviceNode* getSubdevice() const { return subdevice; }

    tWString name; // "port0/line3"

private:
    u32 line;
    tSubdeviceNode* subdevice;
};

class tSubdeviceNode {
public:
    tSubdeviceNode(u32 number, u32 byteCount) : number(number), byteCount(byteCount) {}
    u32 getNumber() const { return number; }
    const std::vector<tLineNode*>& getLines() const { return lines; } // ascending
    u32 getLineMask() const;
    u32 getBytePortWidth() const { return byteCount; } // 1, 2 or 4: of the whole port
    u32 getByteCount() const { return byteCount; }

    u32 immediatePrimitiveID = 0xFFFFFFFF; // run-time id of its immediate settings

private:
    friend class tLineTree;
    u32 number, byteCount;
    std::vector<tLineNode*> lines;
};

class tLineTree : public virtual tObject {
public:
    QV_OBJECT(tLineTree, tObject)
    tLineTree() = default;
    ~tLineTree() override;

    void initialize(tDigDeviceCapabilities* capabilities, tStatus2& status); // makes the device node
    tDeviceNode& getDeviceNodeRef() { return *deviceNode; }
    const std::vector<tSubdeviceNode*>& getSubdevices() const { return subdevices; } // ascending
    tLineNode* find(u32 subdevice, u32 line);                                        // or null
    tLineNode* addLine(const tDigLine& line, tStatus2& status); // -200371: the task has it already
    void removeLine(tLineNode* line);                           // deletes it
    // A subdevice without lines stays until its settings are removed.
    void getUnusedSubdevices(std::vector<tSubdeviceNode*>& list, tStatus2& status);
    void removeUnusedSubdevices(tStatus2& status);

protected:
    virtual tDeviceNode* _createDeviceNode(tStatus2& status);
    virtual tLineNode* _createLineNode(u32 line, tSubdeviceNode* subdevice, tStatus2& status);

private:
    tSubdeviceNode* provideSubdevice(u32 number, tStatus2& status);

    tDigDeviceCapabilities* capabilities = nullptr;
    std::unique_ptr<tDeviceNode> deviceNode;
    std::vector<tSubdeviceNode*> subdevices;
};
}
