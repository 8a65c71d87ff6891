/*
 * Checks that a WorkQueue runs its work in the order given, and that it can finish while the
 * shared pool is filled with work that waits.
 */
#include "engine/core/threads.h"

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
    // Lets the waiting work go; until here it had to stay blocked for the check to mean anything.
    end.set_value();
}

}   // namespace
}   // namespace engine
