#include "engine/sound/SoundOutput.h"

#include <atomic>
#include <cstdlib>
#include <thread>

#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "base/Stopwatch.h"

namespace {

std::atomic<int> devicesOpened = 0;
std::atomic<bool> isUnplugged = false;

// Plays to nobody, on machines with and without a device.
const int usesNoDriver = setenv("ALSOFT_DRIVERS", "null", 1);

template <class Function>
Function* Real(Function*, const char* name) {
    return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}

}  // namespace

// In place of those of the library.
ALCdevice* alcOpenDevice(const ALCchar* name) {
    isUnplugged = false;
    devicesOpened++;
    return Real(&alcOpenDevice, "alcOpenDevice")(name);
}
void alcGetIntegerv(ALCdevice* device, ALCenum what, ALCsizei size, ALCint* values) {
    if (what == ALC_CONNECTED)
        *values = !isUnplugged;
    else
        Real(&alcGetIntegerv, "alcGetIntegerv")(device, what, size, values);
}

TEST(SoundOutput, LooksForAnotherDeviceEachTimeOneIsLost) {
    SoundOutput::Start();
    for (int opened = 1; opened <= 3; opened++) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        while (devicesOpened < opened && std::chrono::steady_clock::now() < end)
            std::this_thread::yield();
        EXPECT_EQ(devicesOpened, opened);
        isUnplugged = true;
        // Its next look is five seconds later.
        MonotonicClock::AdvanceForTest(std::chrono::seconds(6));
    }
    SoundOutput::End();
}

// As the X library does when the display is gone.
TEST(SoundOutput, EndsWithAProcessThatALibraryEnds) {
    testing::GTEST_FLAG(death_test_style) = "threadsafe";
    auto exitWhilePlaying = [] {
        alarm(20);
        SoundOutput::Start();
        std::exit(1);
    };
    EXPECT_EXIT(exitWhilePlaying(), testing::ExitedWithCode(1), "");
}
