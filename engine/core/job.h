#pragma once

#include <chrono>
#include <functional>
#include <future>
#include <memory>

namespace Engine {

/// The result of a function that runs on a worker. A sequence may await it.
template<class T> class Job {
public:
    Job() = default;    // done, without a result
    explicit Job(std::future<T> result) : result(std::move(result)) {}

    bool Done() const { return Empty() || result.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }
    bool Empty() const { return !result.valid(); }
    decltype(auto) Wait() const { return result.get(); }    // throws what the function threw

private:
    std::shared_future<T> result;
};

namespace Jobs {

void Run(std::function<void()> work);    // all that has begun is finished before the process ends

/// Each job is done in the line that starts it: tours and tests stay equal, however busy the machine is.
inline bool atOnce = false;

}

/// Runs it on a worker. It touches nothing but the data that it takes along; they go as soon as it is done.
template<class Work> auto Background(Work work)
{
    using Result = std::invoke_result_t<Work&>;
    // Some standard libraries would keep them for as long as the result.
    auto once = [own = std::make_unique<Work>(std::move(work))]() mutable -> Result {
        const auto passing = std::move(own);
        return (*passing)();
    };
    const auto task = std::make_shared<std::packaged_task<Result()>>(std::move(once));
    Job<Result> job(task->get_future());
    if (Jobs::atOnce) (*task)();
    else Jobs::Run([task] { (*task)(); });
    return job;
}

}
