#include "engine/core/jobs/threads.h"

#include <future>
#include <gtest/gtest.h>
#include <numeric>

namespace engine {
namespace {

TEST(WorkQueueTest, WorkKeepsItsOrderAndWaitsForNoBusyPool)
{
    static auto& queue = *new WorkQueue;   // the pool may still look at it when the test is over
    std::vector<int> done;
    auto run = [&](int from, int to) {
        for (int i = from; i < to; ++i)
            queue.Run([&done, i] { done.push_back(i); });
    };

    run(0, 1000);
    std::promise<void> end;
    const std::shared_future<void> over = end.get_future().share();
    for (int i = 0; i < 100; ++i)
        WorkerPool::Run([over] { over.wait(); });
    run(1000, 2000);
    queue.Finish();

    std::vector<int> expected(2000);
    std::iota(expected.begin(), expected.end(), 0);
    EXPECT_EQ(done, expected);
    end.set_value();
}

TEST(WorkerPoolTest, LongWorkDoesNotHoldUpTheNext)
{
    // Left alone after a failure, when the pool still looks at them.
    static auto& started = *new std::promise<void>;
    static auto& released = *new std::promise<void>;
    static auto& over = *new std::promise<void>;
    WorkerPool::Run([&] { started.set_value(); });
    started.get_future().wait();
    std::this_thread::sleep_for(std::chrono::milliseconds(20));   // its thread is idle now

    WorkerPool::Run([&] {
        released.get_future().wait();
        over.set_value();
    });
    WorkerPool::Run([&] { released.set_value(); });
    EXPECT_EQ(over.get_future().wait_for(std::chrono::seconds(10)), std::future_status::ready);
}

}   // namespace
}   // namespace engine
