// Loads the driver module and shows what it offers.
#include "host/tModuleFile.h"
#include "platform/qvbrqp/tClassImplementation.h"
#include "platform/qvvunp/tSSVersion.h"

#include <algorithm>
#include <cstdio>
#include <iterator>

namespace {
std::string getVersion(const tModuleFile& module)
{
    i32 status = 0;
    char text[16];
    module.find<tSSVersion(i32&)>("getCurrentVersion")(status).toString(text);
    return text;
}
}

int main(int argumentCount, char** arguments)
{
    if (argumentCount > 1) {
        std::fprintf(stderr, "acquire: takes no arguments, but got '%s'\n", arguments[1]);
        return 2;
    }

    // Loading the module registers its classes with the object broker.
    const std::vector<std::string> before = nSimulation::getClassNames();
    const tModuleFile module;
    if (!module) {
        std::fprintf(stderr, "acquire: %s\n", module.getError().c_str());
        return 1;
    }
    const std::vector<std::string> after = nSimulation::getClassNames();
    std::vector<std::string> added;
    std::ranges::set_difference(after, before, std::back_inserter(added));

    std::printf("The module is loaded, version %s. Its classes:\n", getVersion(module).c_str());
    for (const std::string& name : added) std::printf("  %s\n", name.c_str());
}
