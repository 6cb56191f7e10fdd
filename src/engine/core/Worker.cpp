/*
 * Runs queued functions one after another on a single background thread, in the order they were
 * added. Queue hands out the shared job; IsDone and Wait look at its flag, which the queue's Lock
 * guards.
 */
#include "engine/core/Worker.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/core/Steps.h"

namespace engine {

struct WorkerJob {
    std::function<void()> Work;
    bool IsDone = false;
};

namespace {
class JobQueue {
public:
    std::mutex Lock;
    std::condition_variable Added, Finished;

    void Add(std::shared_ptr<WorkerJob> job) {
        {
            std::lock_guard guard(Lock);
            _jobs.push_back(std::move(job));
            // Started with the first job, under the lock, so that two callers cannot both start
            // it.
            if (!_thread.joinable()) _thread = std::thread([this] { Run(); });
        }
        Added.notify_one();
    }

    // The end of the program waits for the running job alone.
    ~JobQueue() {
        {
            std::lock_guard guard(Lock);
            _ending = true;
        }
        Added.notify_one();
        if (_thread.joinable()) _thread.join();
    }

private:
    void Run() {
        std::unique_lock guard(Lock);
        while (true) {
            Added.wait(guard, [this] { return _ending || !_jobs.empty(); });
            // Checked ahead of the jobs, so those still queued are dropped.
            if (_ending) return;
            std::shared_ptr<WorkerJob> job = std::move(_jobs.front());
            _jobs.pop_front();
            guard.unlock();
            // Runs unlocked, so Add and IsDone need not wait for it. The work must not throw, as
            // that would end the program.
            job->Work();
            job->Work = nullptr;  // its input ends here, not with whoever holds the result
            guard.lock();
            job->IsDone = true;
            Finished.notify_all();
        }
    }

    std::deque<std::shared_ptr<WorkerJob>> _jobs;
    std::thread _thread;
    bool _ending = false;
};

JobQueue& Jobs() {
    static JobQueue queue;
    return queue;
}
}  // namespace

std::shared_ptr<WorkerJob> Worker::Queue(std::function<void()> work) {
    auto job = std::make_shared<WorkerJob>();
    job->Work = std::move(work);
    Jobs().Add(job);
    return job;
}

bool Worker::IsDone(const WorkerJob& job) {
    if (_isPredictable || StepSequence::IsDraining()) Wait(job);
    std::lock_guard guard(Jobs().Lock);
    return job.IsDone;
}

void Worker::Wait(const WorkerJob& job) {
    // A job must not wait for another that is unfinished: the only thread would be waiting for
    // itself.
    std::unique_lock guard(Jobs().Lock);
    Jobs().Finished.wait(guard, [&] { return job.IsDone; });
}

}  // namespace engine
