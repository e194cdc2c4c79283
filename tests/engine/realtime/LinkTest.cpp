#include "engine/realtime/Link.h"

#include <gtest/gtest.h>

#include <random>

namespace engine {
namespace {

constexpr std::uint32_t DAY = 24 * 60 * 60 * 1000;

// Two ends on a device whose clock shows the parameter when they meet.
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
        while (!end->Coming.empty() && _now - end->Coming.front().SentAt >= _way) {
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
  std::uint32_t _way = 50;  // from one end to the other, in milliseconds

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

TEST_P(LinkTest, NorOverASlowLinkOnceItIsKnown) {
  _way = 800;
  Talk();
  EXPECT_LT(Talk(), 2);
}

// As much as in a full battle.
TEST(SlowLinkTest, LosingPacketsDoesNotMakeItLookDead) {
  constexpr std::uint32_t WAY = 550;
  constexpr unsigned LOSS = 10;  // percent
  struct End {
    DatagramLink Wire{1, 0};
    std::deque<std::pair<std::uint32_t, Bytes>> Coming;
  };
  std::uint32_t longestSilence = 0;
  for (unsigned seed = 0; seed < 5; ++seed) {
    std::mt19937 dice(seed);
    End left;
    End right;
    for (std::uint32_t now = 0; now < 5 * 60'000; now += 20) {
      for (End* end : {&left, &right}) {
        for (; !end->Coming.empty() && end->Coming.front().first <= now; end->Coming.pop_front()) {
          end->Wire.Receive(end->Coming.front().second, now);
        }
        end->Wire.Send(Bytes(90), true, 0);
        longestSilence = std::max(longestSilence, end->Wire.SilentFor(now));
        end->Wire.Flush(now, [&](std::span<const std::uint8_t> packet) {
          if (dice() % 100 >= LOSS) {
            (end == &left ? right : left).Coming.emplace_back(now + WAY, Bytes(packet.begin(), packet.end()));
          }
          return packet.size();
        });
      }
    }
  }
  EXPECT_LT(longestSilence, 5000);  // after 10 s the link counts as dead
}

}  // namespace
}  // namespace engine
