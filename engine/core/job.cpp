#include "engine/core/job.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace Engine::Jobs {

namespace {

class Workers {
public:
    Workers()
    {
        for (std::thread& thread : threads) thread = std::thread([this] { Work(); });
    }
    ~Workers()
    {
        {
            const std::lock_guard lock(access);
            ending = true;
        }
        news.notify_all();
        for (std::thread& thread : threads) thread.join();
    }

    void Add(std::function<void()> work)
    {
        {
            const std::lock_guard lock(access);
            waiting.push_back(std::move(work));
        }
        news.notify_one();
    }

private:
    void Work()
    {
        std::unique_lock lock(access);
        while (true) {
            news.wait(lock, [this] { return ending || !waiting.empty(); });
            if (waiting.empty()) return;
            std::function<void()> work = std::move(waiting.front());
            waiting.pop_front();
            lock.unlock();
            work();
            work = nullptr;    // what it took along may be large
            lock.lock();
        }
    }

    std::mutex access;
    std::condition_variable news;
    std::deque<std::function<void()>> waiting;
    bool ending = false;
    std::vector<std::thread> threads{2};    // a phone has few cores to spare
};

}

void Run(std::function<void()> work)
{
    static Workers workers;
    workers.Add(std::move(work));
}

}
