#include "engine/realtime/Link.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

constexpr std::uint32_t DAY = 24 * 60 * 60 * 1000;

// Two ends, 50 ms apart, on a device whose clock shows the parameter when they meet.
class LinkTest : public testing::TestWithParam<std::uint32_t> {
 protected:
  // Each sends the other 200 messages in 10 s. The answer is how many bytes go over the wire for each of theirs.
  double Talk() {
    constexpr std::size_t LENGTH = 100;
    std::size_t carried = 0;
    int heard = 0;
    for (int passed = 0; passed < 11000; passed += 10, _now += 10) {
      for (End* end : {&_left, &_right}) {
        if (passed < 10000 && passed % 50 == 0) {
          EXPECT_TRUE(end->Wire.Send(Bytes(LENGTH), true, 0));
        }
        while (!end->Coming.empty() && _now - end->Coming.front().SentAt >= 50) {
          end->Wire.Receive(end->Coming.front().Content, _now);
          end->Coming.pop_front();
        }
        while (end->Wire.Next()) {
          ++heard;
        }
        end->Wire.Flush(_now, [&](std::span<const std::uint8_t> packet) {
          (end == &_left ? _right : _left).Coming.push_back({{packet.begin(), packet.end()}, _now});
          carried += packet.size();
          return packet.size();
        });
      }
    }
    EXPECT_EQ(heard, 400);
    return static_cast<double>(carried) / static_cast<double>(400 * LENGTH);
  }

  std::uint32_t _now = GetParam();

 private:
  struct Packet {
    Bytes Content;
    std::uint32_t SentAt;
  };
  struct End {
    DatagramLink Wire;
    std::deque<Packet> Coming;
  };

  End _left{{1, _now}, {}};
  End _right{{1, _now}, {}};
};

INSTANTIATE_TEST_SUITE_P(Clocks, LinkTest, testing::Values(1000, 25 * DAY, 40 * DAY, -1000u));

TEST_P(LinkTest, NothingThatArrivesIsSentTwice) {
  EXPECT_LT(Talk(), 2);
  _now += 30 * DAY;
  EXPECT_LT(Talk(), 2) << "after a long silence";
}

}  // namespace
}  // namespace engine
