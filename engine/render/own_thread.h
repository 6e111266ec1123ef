#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

namespace Engine::Render {

/// Does one thing after the other, always in the same thread.
class OwnThread {
public:
    ~OwnThread()
    {
        Begin({});
        thread.join();
    }

    void Begin(std::function<void()> what)    // and the caller goes on
    {
        std::unique_lock lock(mutex);
        changed.wait(lock, [this] { return !busy; });
        work = std::move(what), busy = true;
        changed.notify_all();
    }
    void Wait()    // for what has begun; called from there it would never end
    {
        std::unique_lock lock(mutex);
        changed.wait(lock, [this] { return !busy; });
    }
    template<class Work> void Do(const Work& what)    // now
    {
        if (std::this_thread::get_id() == thread.get_id()) return what();
        Begin([&] { what(); });
        Wait();
    }

private:
    void Run()
    {
        for (std::unique_lock lock(mutex);; busy = false, changed.notify_all()) {
            changed.wait(lock, [this] { return busy; });
            if (!work) return;
            lock.unlock();
            work();
            lock.lock();
        }
    }

    std::mutex mutex;
    std::condition_variable changed;
    std::function<void()> work;
    bool busy = false;
    std::thread thread{[this] { Run(); }};    // last: it uses the others
};

}
