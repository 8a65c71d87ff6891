/*
 * Posts jobs and plain functions to the main thread from other threads and runs frames by hand to
 * see when the work is done. The test's own thread is the main thread, so posted work moves on
 * only while it calls Frame::Run. A shared string records the order of the pieces. The last test
 * needs no dispatcher: two threads fill a queue while a third empties it.
 */
#include "foundation/main_thread_task.h"
#include "scene_fixture.h"

#include <thread>

namespace foundation {
namespace {

class MainThreadTaskTest : public SceneFixture
{
protected:
    void SetUp() override { MainThreadTask::Init(); }
    void TearDown() override { DestroyNow(Scene::Find("MainThreadTask")); }

    /// Runs frames until the other thread has ended.
    static void RunFramesFor(std::thread& thread, const std::atomic<bool>& ended)
    {
        // The thread may be waiting for work that only a frame can do, so joining it before it has
        // ended would hang.
        while (!ended) {
            Frame::Run(0.001);
            std::this_thread::yield();
        }
        thread.join();
    }
};

Job Write(std::shared_ptr<std::string> text, std::string word, bool fails = false)
{
    EXPECT_TRUE(MainThreadTask::IsMainThread());
    *text += word;
    co_await NextFrame();
    *text += word;
    if (fails)
        throw std::runtime_error("the job failed");
}

TEST_F(MainThreadTaskTest, WorkStartsInTheOrderOfPosting)
{
    auto text = std::make_shared<std::string>();
    std::thread([&] {
        EXPECT_FALSE(MainThreadTask::IsMainThread());
        MainThreadTask::RunAsync(Write(text, "a"));
        MainThreadTask::RunAsync([text] {
            *text += "b";
            MainThreadTask::RunAsync([text] { *text += "d"; });
        });
        MainThreadTask::RunAsync(Write(text, "c"));
    }).join();
    EXPECT_EQ(*text, "");
    Scene::Clear();
    Frame::Run(0.1);
    // The d is posted while b runs and so comes after c, but still in the same frame. The jobs
    // write their second letter in the next one.
    EXPECT_EQ(*text, "abcd");
    Frame::Run(0.1);
    EXPECT_EQ(*text, "abcdac");
}

TEST_F(MainThreadTaskTest, AWaitLastsUntilTheWorkHasEndedOrFailed)
{
    for (bool fails : {false, true}) {
        std::atomic<bool> ended = false;
        std::thread worker([&] {
            auto text = std::make_shared<std::string>();
            MainThreadTask::RunUntilFinish(Write(text, "a", fails));
            EXPECT_EQ(*text, "aa");
            MainThreadTask::RunUntilFinish([text] { *text += "b"; });
            EXPECT_EQ(*text, "aab");
            ended = true;
        });
        RunFramesFor(worker, ended);
    }
}

TEST_F(MainThreadTaskTest, AWaitThatEndsEarlyLeavesTheWorkInPlace)
{
    auto text = std::make_shared<std::string>();
    MainThreadTask::Flag cancel;
    std::thread cancelled([&] { MainThreadTask::RunUntilFinish([text] { *text += "a"; }, &cancel); });
    cancel.Set();
    cancelled.join();

    std::thread stopped([&] { MainThreadTask::RunUntilFinish(Write(text, "b")); });
    GameObject& dispatcher = *Scene::Find("MainThreadTask");
    // Switching the dispatcher off has to end the wait, since no frame would run the work now. The
    // work stays posted and runs in its order once the dispatcher is active again; the second half
    // of b would need one more frame.
    dispatcher.SetActive(false);
    stopped.join();
    EXPECT_EQ(*text, "");

    dispatcher.SetActive(true);
    Frame::Run(0.1);
    EXPECT_EQ(*text, "ab");
}

TEST(LockFreeQueueTest, EveryItemComesOutOnce)
{
    LockFreeQueue<int> queue;
    constexpr int count = 10000;
    auto fill = [&](int first) {
        for (int i = 0; i < count; ++i)
            queue.Enqueue(first + i);
    };
    std::thread one(fill, 1);
    std::thread two(fill, 1 + count);
    std::vector<int> last(2);
    for (int taken = 0; taken < 2 * count;) {
        int item = queue.Dequeue();
        // Zero is what an empty queue gives, so the items begin at 1. Those above 10000 come from
        // the second thread.
        if (item == 0)
            continue;
        int& before = last[item > count];
        ASSERT_GT(item, before) << "items of one thread keep their order";
        before = item;
        ++taken;
    }
    one.join();
    two.join();
    EXPECT_EQ(queue.Count(), 0);
}

}   // namespace
}   // namespace foundation
