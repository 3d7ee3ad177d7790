// The driver module as its framework opens it: at run time, from the folder of the program.
//
//     tModuleFile module;
//     if (!module) return module.getError();
//     auto getVersion = module.find<tSSVersion(i32&)>("getCurrentVersion");
//
// Tasks and the texts of errors belong to the module: destroy the ones and print the others before it goes.
#pragma once

#include <dlfcn.h>
#include <filesystem>
#include <string>

class tModuleFile {
public:
    tModuleFile() : library(dlopen(getPath().c_str(), RTLD_NOW | RTLD_LOCAL))
    {
        if (!library) error = dlerror();
    }
    ~tModuleFile()
    {
        if (library) dlclose(library);
    }
    tModuleFile(const tModuleFile&) = delete;
    tModuleFile& operator=(const tModuleFile&) = delete;

    static std::string getPath()
    {
        return std::filesystem::read_symlink("/proc/self/exe").replace_filename("libqvujrp.so");
    }
    explicit operator bool() const { return library != nullptr; }
    const std::string& getError() const { return error; }

    template <class Function> Function* find(const char* name) const
    {
        return reinterpret_cast<Function*>(dlsym(library, name));
    }

private:
    void* library;
    std::string error;
};
