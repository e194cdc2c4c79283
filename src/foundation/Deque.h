#pragma once

#include <algorithm>
#include <cstddef>
#include <iterator>
#include <optional>
#include <utility>
#include <vector>

#include "engine/core/Error.h"

// A queue with two ends that can be reversed at once. It stands in two lists whose far ends meet: taking from a far end
// only counts the place as dead, and the dead ones go when a full list takes a new item.
// The game itself doesn't use it: std::deque does the job.
template <class T>
class Deque {
 public:
  using value_type = T;

  Deque() = default;
  explicit Deque(int capacity) {
    if (capacity < 0) {
      throw engine::OutOfRange("Capacity cannot be negative");
    }
    _front.Items.reserve(static_cast<std::size_t>(capacity / 2));
    _back.Items.reserve(static_cast<std::size_t>(capacity - capacity / 2));
  }
  // The last item of the front collection becomes the first of the queue.
  explicit Deque(std::vector<T> backCollection, std::vector<T> frontCollection = {})
      : _front{std::move(frontCollection)}, _back{std::move(backCollection)} {}

  std::size_t Capacity() const { return _front.Items.capacity() + _back.Items.capacity(); }
  std::size_t Count() const { return _front.Alive() + _back.Alive(); }
  bool IsEmpty() const { return Count() == 0; }

  void AddFirst(T item) { _front.Add(std::move(item)); }
  void AddLast(T item) { _back.Add(std::move(item)); }
  // One by one, so that the range stands in reverse order at the head.
  template <class Range>
  void AddRangeFirst(const Range& range) {
    for (const T& item : range) {
      AddFirst(item);
    }
  }
  template <class Range>
  void AddRangeLast(const Range& range) {
    for (const T& item : range) {
      AddLast(item);
    }
  }

  // These throw InvalidOperation when the queue is empty; the others give nothing.
  const T& PeekFirst() const { return Peek(_front, _back); }
  const T& PeekLast() const { return Peek(_back, _front); }
  T PopFirst() { return Pop(_front, _back); }
  T PopLast() { return Pop(_back, _front); }
  std::optional<T> TryPeekFirst() const { return IsEmpty() ? std::nullopt : std::optional<T>(PeekFirst()); }
  std::optional<T> TryPeekLast() const { return IsEmpty() ? std::nullopt : std::optional<T>(PeekLast()); }
  std::optional<T> TryPopFirst() { return IsEmpty() ? std::nullopt : std::optional<T>(PopFirst()); }
  std::optional<T> TryPopLast() { return IsEmpty() ? std::nullopt : std::optional<T>(PopLast()); }

  void Reverse() { std::swap(_front, _back); }
  void Clear() {
    _front.Clear();
    _back.Clear();
  }
  bool Contains(const T& item) const { return std::find(begin(), end(), item) != end(); }
  std::vector<T> ToArray() const { return {begin(), end()}; }
  // Throws OutOfRange when the array has no room from this index on.
  void CopyTo(std::vector<T>& array, std::size_t index) const {
    if (index > array.size() || array.size() - index < Count()) {
      throw engine::OutOfRange("Index is invalid");
    }
    std::copy(begin(), end(), array.begin() + static_cast<std::ptrdiff_t>(index));
  }
  void TrimExcess() {
    for (Half* half : {&_front, &_back}) {
      half->DropDead();
      half->Items.shrink_to_fit();
    }
  }

  // From the first item to the last.
  class Iterator {
   public:
    using iterator_category = std::bidirectional_iterator_tag;
    using value_type = T;
    using difference_type = std::ptrdiff_t;
    using pointer = const T*;
    using reference = const T&;

    Iterator() = default;
    Iterator(const Deque* queue, std::size_t place) : _queue(queue), _place(place) {}
    const T& operator*() const { return _queue->At(_place); }
    const T* operator->() const { return &**this; }
    Iterator& operator++() {
      ++_place;
      return *this;
    }
    Iterator& operator--() {
      --_place;
      return *this;
    }
    Iterator operator++(int) { return {_queue, _place++}; }
    Iterator operator--(int) { return {_queue, _place--}; }
    bool operator==(const Iterator& other) const { return _place == other._place; }

   private:
    const Deque* _queue = nullptr;
    std::size_t _place = 0;
  };
  using const_iterator = Iterator;
  Iterator begin() const { return {this, 0}; }
  Iterator end() const { return {this, Count()}; }

  // For a walk from the last item to the first.
  struct ReversedView {
    using value_type = T;
    using const_iterator = std::reverse_iterator<Iterator>;
    const Deque& Queue;
    auto begin() const { return std::make_reverse_iterator(Queue.end()); }
    auto end() const { return std::make_reverse_iterator(Queue.begin()); }
  };
  ReversedView Reversed() const { return {*this}; }

 private:
  // One end of the queue: its last item is the outermost one.
  struct Half {
    std::vector<T> Items;
    std::size_t Dead = 0;  // places at the start whose items were taken from the other end

    std::size_t Alive() const { return Items.size() - Dead; }
    void Add(T item) {
      if (Items.size() == Items.capacity()) {
        DropDead();
      }
      Items.push_back(std::move(item));
    }
    void DropDead() {
      Items.erase(Items.begin(), Items.begin() + static_cast<std::ptrdiff_t>(Dead));
      Dead = 0;
    }
    void Clear() {
      Items.clear();
      Dead = 0;
    }
  };

  const T& At(std::size_t place) const {
    const std::size_t front = _front.Alive();
    return place < front ? _front.Items[_front.Items.size() - 1 - place] : _back.Items[_back.Dead + place - front];
  }
  static const T& Peek(const Half& near, const Half& far) {
    if (near.Alive() > 0) {
      return near.Items.back();
    }
    if (far.Alive() == 0) {
      throw engine::InvalidOperation("Can't peek at empty Deque");
    }
    return far.Items[far.Dead];
  }
  static T Pop(Half& near, Half& far) {
    if (near.Alive() > 0) {
      T item = std::move(near.Items.back());
      near.Items.pop_back();
      return item;
    }
    if (far.Alive() == 0) {
      throw engine::InvalidOperation("Can't pop empty Deque");
    }
    return std::move(far.Items[far.Dead++]);
  }

  Half _front;
  Half _back;
};
