/*
 * Loads the module and compares the framework's state before, during and after. Classes are looked
 * up by name, created and deleted while the module is loaded; afterwards the names, the package
 * events and the library itself must be gone. The remaining tests look up exported symbols
 * directly, by mangled name or by C name, and call the version functions through the pointers
 * found. Objects have to be deleted before the module is released, because their code lives in it.
 */
#include "host/tModuleFile.h"
#include "platform/qvbrqp/tClassImplementation.h"
#include "platform/qvkwalp/tTrace.h"
#include "platform/qvvunp/process.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <optional>

namespace {
using tEvents = std::vector<u32>;

TEST(Load, registersClassesAndLeavesNothingBehind)
{
    const std::vector<std::string> before = nSimulation::getClassNames();
    // Drops events left by earlier tests, so that the next call returns those of this load alone.
    nSimulation::takePackageEvents();

    // In an optional, so that the test can unload the module in the middle of its body.
    std::optional<tModuleFile> module(std::in_place);
    ASSERT_TRUE(*module) << module->getError();
    EXPECT_EQ(nSimulation::takePackageEvents(), (tEvents{0, 2}));

    i32 code = 0;
    const tClass settings = tClass::forName("nQVUJR100::tEmptySettings", code);
    tObject* object = settings.newInstance(code);
    ASSERT_NE(object, nullptr) << code;
    EXPECT_EQ(object->getClass(code), settings);
    settings.deleteInstance(object, code);

    const tClass provider = tClass::forName("nQVUJX100::iCapsProvider", code);
    ASSERT_EQ(code, 0);
    EXPECT_EQ(provider.newInstance(code), nullptr);
    EXPECT_EQ(code, -88306) << "an abstract class";

    // The object is already deleted here; its destructor could not run once the module is gone.
    module.reset();
    EXPECT_EQ(nSimulation::takePackageEvents(), (tEvents{3, 1}));
    EXPECT_EQ(nSimulation::getClassNames(), before);
    // Still holds -88306 from the abstract class.
    code = 0;
    EXPECT_FALSE(tClass::forName("nQVUJX100::iCapsProvider", code));
    EXPECT_EQ(code, -50004);
    // RTLD_NOLOAD loads nothing and yields a handle just for a library that is already in the
    // process, so null proves the unloading.
    EXPECT_EQ(dlopen(tModuleFile::getPath().c_str(), RTLD_NOW | RTLD_NOLOAD), nullptr) << "still in memory";
}

TEST(Load, createsObjectsOfEveryClass)
{
    // Filled before the module is loaded: the difference of the two lists is what the module has
    // added. set_difference needs both of them sorted.
    std::vector<std::string> names, before = nSimulation::getClassNames();
    const tModuleFile module;
    std::ranges::set_difference(nSimulation::getClassNames(), before, std::back_inserter(names));
    EXPECT_FALSE(names.empty());
    for (const std::string& name : names) {
        SCOPED_TRACE(name);
        i32 code = 0;
        const tClass wanted = tClass::forName(name.c_str(), code);
        tObject* object = wanted.newInstance(code);
        if (code == -88306) continue; // abstract
        ASSERT_NE(object, nullptr) << code;
        EXPECT_EQ(object->getClass(code), wanted);
        wanted.deleteInstance(object, code);
        EXPECT_EQ(code, 0);
    }

    // The name that the framework knows, which is not the one of the C++ type.
    i32 code = 0;
    EXPECT_TRUE(tClass::forName("nQVUJR100::tBaseAIImmediateTransferSupervisor<"
                                "nQVTARVP::tBaseAIImmediateTransferPrimitive>",
                                code));
}

// Other modules link against these members. They are inline, so the compiler keeps them only when told to.
TEST(Load, exportsTheEmptySettings)
{
    const tModuleFile module;
    // The type void() merely serves the lookup. The address is tested for null and not called.
    for (const char* member : {
             "_ZN9nQVUJR10014tEmptySettings10___classIDE",
             "_ZN9nQVUJR10014tEmptySettings13___DUDADECastEPS0_PKN9nQVBRQ10012tClassIDWordE",
             "_ZN9nQVUJR10014tEmptySettings13___DUDADECastEPKS0_PKN9nQVBRQ10012tClassIDWordE",
             "_ZN9nQVUJR10014tEmptySettings14staticGetClassERi",
         })
        EXPECT_TRUE(module.find<void()>(member)) << member;
}

// Called the way a C program would.
TEST(Load, answersVersionQueriesOfCCallers)
{
    // The trace text below shows how these read: 0x1530C0A3 is 21.3.0f163, with 0x15 = 21, then 3,
    // 0, C for "f" and 0x0A3 = 163.
    constexpr u32 kCurrent = 0x1530C0A3, kOldest = 0x02004000;
    const tModuleFile module;
    const auto getCurrent = module.find<u32(i32*)>("getCurrentVersion");
    const auto getOldest = module.find<u32(i32*)>("getOldestCompatibleVersion");
    const auto compare = module.find<void(const u32*, const u32*, i32*, const char*)>("compareVersion");
    ASSERT_TRUE(getCurrent && getOldest && compare);

    i32 status = -1;
    EXPECT_EQ(getCurrent(&status), kCurrent);
    EXPECT_EQ(getOldest(&status), kOldest);
    // Neither getter has touched the status.
    EXPECT_EQ(status, -1);

    // Both bounds are inclusive. A lower bound above the upper gives -50000, one above the current
    // version -50252, and an upper bound below the oldest -50253. A positive status is replaced by
    // an error; a negative one stays.
    const struct {
        u32 upper, lower;
        i32 before, after;
    } cases[] = {
        {kCurrent, kCurrent, 0, 0},          {kOldest, kOldest, 0, 0},
        {kCurrent, kCurrent + 1, 0, -50000}, {kCurrent + 1, kCurrent + 1, 0, -50252},
        {kOldest - 1, 0, 0, -50253},         {kOldest - 1, 0, 50202, -50253},
        {kOldest - 1, 0, -50150, -50150},
    };
    nSimulation::takeTraceLines();
    for (const auto& c : cases) {
        status = c.before;
        compare(&c.upper, &c.lower, &status, nullptr);
        EXPECT_EQ(status, c.after) << std::hex << c.upper << " to " << c.lower;
        // One trace line when the status changed, otherwise none.
        EXPECT_EQ(nSimulation::takeTraceLines().size(), c.before != c.after);
    }

    status = 0;
    compare(&kOldest, &kCurrent, &status, "tester");
    EXPECT_EQ(
        nSimulation::takeTraceLines(),
        std::vector<std::string>{
            "[qvujrp    |objects/codegen/qvujr/version   | 117] version check failed with status = -50000. "
            "Component 'tester' desires the range 21.3.0f163 - 2.0.0a0 however the installed range is "
            "2.0.0a0 - 21.3.0f163"});
}
}
