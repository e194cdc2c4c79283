#include "engine/services/ForeignThread.h"

#include <condition_variable>
#include <deque>
#include <future>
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
    _changed.notify_one();
  }

 private:
  Worker() : _thread([this](const std::stop_token& stop) { Run(stop); }) {}

  void Run(const std::stop_token& stop) {
    std::unique_lock lock(_mutex);
    while (_changed.wait(lock, stop, [this] { return !_queue.empty(); })) {
      const std::function<void()> function = std::move(_queue.front());
      _queue.pop_front();
      lock.unlock();
      Guarded(function);
      lock.lock();
    }
  }

  std::mutex _mutex;
  std::condition_variable_any _changed;
  std::deque<std::function<void()>> _queue;
  std::jthread _thread;
};

}  // namespace

void RunOnForeignThread(std::function<void()> function) {
  Worker::Instance().Add(std::move(function));
}

void AwaitForeignThread() {
  std::promise<void> reached;
  RunOnForeignThread([&reached] { reached.set_value(); });
  reached.get_future().wait();
}

}  // namespace engine
