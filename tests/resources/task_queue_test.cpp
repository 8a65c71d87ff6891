/*
 * Checks how the task queue spreads actions and coroutines over frames. Each task adds a letter to
 * a shared string and Passes adds a bar after each frame, so an expected text such as "ab|cd|"
 * shows both the order and the frame of the work. Actions come from the main thread, where they
 * may run at once, or from another thread, where they wait for a pass.
 */
#include "resources/task_queue.h"

#include "resources_fixture.h"

#include <thread>

namespace resources {
namespace {

class TaskQueueTest : public ResourcesFixture
{
protected:
    /// The next frame makes its first pass.
    void SetUp() override
    {
        queue.CheckInit();
        RunFrames(1);
    }
    TaskQueue::Action Noting(char mark)
    {
        return [this, mark] { done += mark; };
    }
    Job Steps(char mark, int count)
    {
        // A count of 3 gives a mark, a wait, a mark, a wait and a last mark. Marks in successive
        // frames therefore show that the queue resumes a job without regard to the 100 seconds.
        for (done += mark; --count > 0; done += mark)
            co_await Seconds(100);
    }
    /// What the frames did, with a bar after each.
    std::string Passes(int count)
    {
        for (; count > 0; --count, done += '|')
            RunFrames(1);
        return std::exchange(done, {});
    }

    TaskQueue queue;
    std::string done;
};

TEST_F(TaskQueueTest, TheCountLimitSpreadsActionsOverFramesInTheirOrder)
{
    queue.ActionCountLimit = 2;
    std::thread([&] {
        for (char mark : std::string("abcde"))
            queue.AddActionInSubThread(Noting(mark));
    }).join();
    EXPECT_EQ(Passes(4), "ab|cd|e||");

    // One inside another counts at once.
    queue.AddActionInMainThread([&] {
        // The outer action is the first of the two allowed and "a" the second, so "a" runs on the
        // spot and "b" is left for the pass.
        queue.AddActionInMainThread(Noting('a'));
        queue.AddActionInMainThread(Noting('b'));
        done += '.';
    });
    EXPECT_EQ(Passes(1), "a.b|");
}

TEST_F(TaskQueueTest, WaitingActionsGetTheirTurnThoughNewOnesSpendTheBudget)
{
    queue.ActionCountLimit = 1;
    queue.AddActionInSubThread(Noting('w'));
    queue.AddActionInMainThread(Noting('n'));
    // "n" runs when it is added and uses up the limit of one, yet the pass still runs "w".
    EXPECT_EQ(Passes(1), "nw|");
}

TEST_F(TaskQueueTest, AnActionThatOverrunsTheTimeLimitIsTheLastOfItsPass)
{
    queue.ActionTimeLimit = 0.002f;
    queue.AddActionInSubThread([&] {
        // Three milliseconds exceed the limit of two, so "b" has to wait for the next frame
        // although it is added on the main thread.
        std::this_thread::sleep_for(std::chrono::milliseconds(3));
        queue.AddActionInMainThread(Noting('b'));
        done += 'a';
    });
    EXPECT_EQ(Passes(2), "a|b|");
}

TEST_F(TaskQueueTest, JobsAdvanceOnceAFrameWhateverTheyWaitForAndTheOldestFirst)
{
    queue.CoroutineCountLimit = 2;
    queue.AddCoroutineInMainThread(Steps('a', 3));
    queue.AddCoroutineInMainThread(Steps('b', 1));
    queue.AddCoroutineInSubThread(Steps('c', 3));
    // "a" and "b" take both turns of the first pass. "b" then ends, and "c" moves up into its
    // place.
    EXPECT_EQ(Passes(5), "ab|ac|ac|c||");
}

TEST_F(TaskQueueTest, WhatFailsIsLoggedAndTheRestGoesOn)
{
    queue.AddActionInSubThread([] { throw std::runtime_error("bad action"); });
    queue.AddActionInSubThread(Noting('a'));
    queue.AddCoroutineInSubThread([]() -> Job { co_return throw std::runtime_error("bad job"); }());
    queue.AddCoroutineInSubThread(Steps('j', 2));
    EXPECT_EQ(Passes(2), "aj|j|");
    EXPECT_THAT(Logged(), AllOf(HasSubstr("bad action"), HasSubstr("bad job")));
}

TEST_F(TaskQueueTest, OnlyTheMainThreadMakesTheObjectAndTheLimitsOutliveIt)
{
    queue.ActionCountLimit = 1;
    ASSERT_TRUE(Scene::Find("TaskQueue")->IsKeptOverSceneLoads());
    DestroyNow(Scene::Find("TaskQueue"));
    std::thread([&] {
        queue.AddActionInSubThread(Noting('a'));
        queue.AddActionInSubThread(Noting('b'));
    }).join();
    EXPECT_FALSE(Scene::Find("TaskQueue"));
    queue.CheckInit();
    // The first frame stays empty because the new object makes its first pass a frame later, which
    // SetUp skips for the other tests.
    EXPECT_EQ(Passes(3), "|a|b|");
}

}   // namespace
}   // namespace resources
