/*
 * Checks that log entries go to the callback set for the thread that wrote them, and that clearing
 * both callbacks silences the log.
 */
#include "engine/core/Log.h"

#include <thread>
#include <vector>

#include <gtest/gtest.h>

using namespace Engine;

TEST(Log, SendsEachEntryToTheCallbackOfItsThread) {
    std::vector<std::string> mainEntries, threadEntries;
    Log::SetCallback([&](const Log::Entry& entry) {
        mainEntries.push_back(entry.message);
        if (entry.message == "outer") Log::Info("inner");  // logging from the callback must not lock up
    });
    Log::SetThreadCallback([&](const Log::Entry& entry) { threadEntries.push_back(entry.message); });

    Log::Warning("outer");
    // Joining at once means the other thread's entry is stored before threadEntries is read, so
    // the vector needs no lock.
    std::thread([] { Log::Info("elsewhere"); }).join();
    Log::SetCallback({});
    Log::SetThreadCallback({});
    Log::Info("unheard");

    EXPECT_EQ(mainEntries, (std::vector<std::string>{"outer", "inner"}));
    EXPECT_EQ(threadEntries, std::vector<std::string>{"elsewhere"});
}
