/*
 * Tests a queue with two ends, first with fixed examples of adding, taking, reversing, copying and
 * failing. A long random run then applies the same steps to it and to std::deque and compares the
 * two after each step.
 */
#include "foundation/Deque.h"

#include <gmock/gmock.h>

#include <deque>
#include <random>

namespace {

using testing::ElementsAre;

TEST(DequeTest, HasTwoEnds) {
  Deque<int> queue(5);
  EXPECT_EQ(queue.Capacity(), 5u);
  queue.AddLast(1);
  queue.AddLast(2);
  queue.AddFirst(0);
  EXPECT_THAT(queue, ElementsAre(0, 1, 2));
  EXPECT_THAT(queue.Reversed(), ElementsAre(2, 1, 0));
  queue.Reverse();
  EXPECT_THAT(queue.ToArray(), ElementsAre(2, 1, 0));
  queue.Reverse();
  EXPECT_EQ(queue.PopFirst(), 0);
  EXPECT_EQ(queue.PopLast(), 2);
  EXPECT_EQ(queue.PopFirst(), 1);
  EXPECT_THROW(queue.PopFirst(), engine::InvalidOperation);
  EXPECT_THROW(queue.PeekLast(), engine::InvalidOperation);
  EXPECT_FALSE(queue.TryPopLast());
  EXPECT_THROW(Deque<int>(-1), engine::OutOfRange);
  // The second list is added at the front one by one, so {2, 1} comes out as 1, 2.
  EXPECT_THAT(Deque<int>({3, 4}, {2, 1}), ElementsAre(1, 2, 3, 4));

  std::vector<int> array(3);
  Deque<int>({7, 8}).CopyTo(array, 1);
  EXPECT_THAT(array, ElementsAre(0, 7, 8));
  // Two items from index 2 would need four places, and the array has three.
  EXPECT_THROW(Deque<int>({7, 8}).CopyTo(array, 2), engine::OutOfRange);
}

// Any mixture of steps leaves the same items as in the standard queue.
TEST(DequeTest, BehavesLikeTheStandardQueue) {
  // The fixed seed gives the same steps on each run, so a failure can be repeated.
  std::mt19937 random(1);
  Deque<int> queue;
  std::deque<int> expected;
  for (int i = 0; i < 5000; ++i) {
    // Three cases in seven add and two take away, so the queue tends to grow while it is also
    // reversed and trimmed.
    switch (random() % 7) {
      case 0:
      case 1:
        queue.AddFirst(i);
        expected.push_front(i);
        break;
      case 2:
        queue.AddLast(i);
        expected.push_back(i);
        break;
      case 3:
        // front() and pop_front() are undefined on an empty std::deque, so the step is skipped.
        if (!expected.empty()) {
          EXPECT_EQ(queue.PeekFirst(), expected.front());
          EXPECT_EQ(queue.PopFirst(), expected.front());
          expected.pop_front();
        }
        break;
      case 4:
        if (!expected.empty()) {
          EXPECT_EQ(queue.PeekLast(), expected.back());
          EXPECT_EQ(queue.PopLast(), expected.back());
          expected.pop_back();
        }
        break;
      case 5:
        queue.Reverse();
        std::reverse(expected.begin(), expected.end());
        break;
      default:
        queue.TrimExcess();
        break;
    }
    // The counts must agree first, because std::equal reads as many items from the queue as
    // expected holds.
    ASSERT_EQ(queue.Count(), expected.size());
    ASSERT_TRUE(std::equal(expected.begin(), expected.end(), queue.begin()));
  }
}

}  // namespace
