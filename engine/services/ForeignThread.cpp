/*
 * Runs functions one after another on a single thread, which starts at the first use. Add puts
 * them in a queue under the lock, Run takes them from the front, and Await sleeps until the queue
 * is empty.
 */
#include "engine/services/ForeignThread.h"

#include <condition_variable>
#include <deque>
#include <thread>

#include "engine/core/Log.h"

namespace engine {
namespace {

class Worker {
 public:
  static Worker& Instance() {
    static Worker worker;
    return worker;
  }

  void Add(std::function<void()> function) {
    {
      const std::lock_guard lock(_mutex);
      _queue.push_back(std::move(function));
    }
    _changed.notify_all();
  }

  // Must not be called from a function that runs on this thread: its own entry would keep the
  // queue from emptying.
  void Await() {
    std::unique_lock lock(_mutex);
    _changed.wait(lock, [this] { return _queue.empty(); });
  }

 private:
  Worker() : _thread([this](const std::stop_token& stop) { Run(stop); }) {}

  void Run(const std::stop_token& stop) {
    std::unique_lock lock(_mutex);
    // After a stop request this still answers true while functions are queued, so the rest run
    // before the thread ends.
    while (_changed.wait(lock, stop, [this] { return !_queue.empty(); })) {
      const std::function<void()> function = std::move(_queue.front());
      lock.unlock();
      Guarded(function);
      lock.lock();
      // Removed only after the run, so that Await can't return while the function is still at
      // work.
      _queue.pop_front();
      _changed.notify_all();
    }
  }

  std::mutex _mutex;
  std::condition_variable_any _changed;
  std::deque<std::function<void()>> _queue;  // the first one may be running
  // Declared last: the thread uses the members above, so it has to start after them and be joined
  // before they go.
  std::jthread _thread;
};

}  // namespace

void RunOnForeignThread(std::function<void()> function) {
  Worker::Instance().Add(std::move(function));
}

void AwaitForeignThread() {
  Worker::Instance().Await();
}

}  // namespace engine
