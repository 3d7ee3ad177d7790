// A file that exists until the end of the block.
#pragma once

#include <cstdio>
#include <cstdlib>
#include <string>
#include <string_view>
#include <unistd.h>

class tTemporaryFile {
public:
    explicit tTemporaryFile(std::string_view content)
    {
        // mkstemp writes the path it chose over the six X in name, so name must be a writable
        // member initialised before this body runs.
        const int file = mkstemp(name.data());
        if (file < 0 || write(file, content.data(), content.size()) != static_cast<ssize_t>(content.size()))
            std::abort();
        // The file itself stays until the destructor removes it by name.
        close(file);
    }
    ~tTemporaryFile() { std::remove(name.c_str()); }
    tTemporaryFile(const tTemporaryFile&) = delete;
    tTemporaryFile& operator=(const tTemporaryFile&) = delete;

    const char* getName() const { return name.c_str(); }

private:
    std::string name = "/tmp/qvujrpXXXXXX";
};
