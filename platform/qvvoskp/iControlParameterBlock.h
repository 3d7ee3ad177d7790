// Parameter blocks of control codes: packed little-endian values.
#pragma once

#include "platform/qvvoskp/names.h"

#include <array>

namespace nQVDOSK100 {
// Reading and writing each have their own position, which the object views share. Past the end nothing moves
// and the answer is 0: the block's own operations then warn with 88800, its object views report -50150.
class iControlParameterBlock { // one concrete class: nobody else implements it
public:
    iControlParameterBlock(const iControlParameterBlock&) = delete;
    iControlParameterBlock& operator=(const iControlParameterBlock&) = delete;
    virtual ~iControlParameterBlock() = default;

    u32 getSize() const; // bytes
    u8* getBufferPtr();
    u8 readU8(tStatus2&);
    u16 readU16(tStatus2&);
    u32 readU32(tStatus2&);
    i32 readI32(tStatus2&);
    u64 readU64(tStatus2&);
    double readDouble(tStatus2&);
    std::u16string readWString(tStatus2&);
    void writeU8(u8, tStatus2&);
    void writeU16(u16, tStatus2&);
    void writeU32(u32, tStatus2&);
    void writeI32(i32, tStatus2&);
    void writeU64(u64, tStatus2&);
    void writeDouble(double, tStatus2&);
    void writeWString(const std::u16string&, tStatus2&);
    iObjectReader& getObjectReader() { return reader; }
    iObjectWriter& getObjectWriter() { return writer; }

protected:
    iControlParameterBlock() = default;

    u8* buffer = nullptr;
    u32 size = 0;

private:
    class tReader final : public iObjectReader {
    public:
        explicit tReader(iControlParameterBlock& block) : block(block) {}
        std::string readString(i32& code) override;
        i16 readI16(i32& code) override;
        u16 readU16(i32& code) override;
        i32 readI32(i32& code) override;
        u32 readU32(i32& code) override;
        u64 readU64(i32& code) override;

    private:
        iControlParameterBlock& block;
    };
    class tWriter final : public iObjectWriter {
    public:
        explicit tWriter(iControlParameterBlock& block) : block(block) {}
        void writeString(const std::string& value, i32& code) override;
        void writeI16(i16 value, i32& code) override;
        void writeU16(u16 value, i32& code) override;
        void writeI32(i32 value, i32& code) override;
        void writeU32(u32 value, i32& code) override;
        void writeU64(u64 value, i32& code) override;

    private:
        iControlParameterBlock& block;
    };

    template <class T> T get(i32& code, i32 pastEnd);
    template <class T> void put(T value, i32& code, i32 pastEnd);
    template <class Text> Text getText(i32& code, i32 pastEnd);
    template <class Text> void putText(const Text& text, i32& code, i32 pastEnd);

    u32 readPosition = 0;
    u32 writePosition = 0;
    tReader reader{*this};
    tWriter writer{*this};
};

class tFixedSizeControlParameterBlock : public iControlParameterBlock {
public:
    explicit tFixedSizeControlParameterBlock(u32 size); // own bytes, all 0; size 0 when there is no memory
    tFixedSizeControlParameterBlock(void* buffer, u32 size); // over the caller's buffer

private:
    std::array<u8, 64> few{}; // most need no memory beside this
    std::unique_ptr<u8[]> many;
};
}
