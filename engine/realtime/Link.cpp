/*
 * Packs messages into length-prefixed frames and carries them either as numbered, confirmed pieces
 * in datagrams or straight through a byte stream. Both links share one outgoing byte queue and one
 * reassembly buffer: Enqueue adds frames, and Append cuts them out again and hands each to the
 * link's own Deliver, which fills the inbox that Next empties. Time stamps riding along feed
 * LinkClock, whose delay estimate decides when a datagram piece is repeated. Sending only queues,
 * so the owner has to call Flush regularly for output, repeats, confirmations and clock steps to
 * happen.
 */
#include "engine/realtime/Link.h"

#include <algorithm>
#include <cstdlib>

#include "engine/core/Error.h"

namespace engine {
namespace {

// What a part of a datagram or a frame of the stream is.
constexpr std::uint8_t MESSAGE = 0;
constexpr std::uint8_t SEQUENCED = 1;
constexpr std::uint8_t PIECE = 2;
constexpr std::uint8_t STAMP = 3;
// In a datagram this is a bare byte, since the packet's head already bears the stamps; on a stream
// the stamps follow it, and a STAMP frame is the answer.
constexpr std::uint8_t QUESTION = 4;

// Subtracting unsigned and reading the result as signed keeps the order right across the wrap: 5
// and 4294967291 differ by 10. It holds while the two are less than 2^31 apart.
std::int32_t Difference(std::uint32_t a, std::uint32_t b) {
  return static_cast<std::int32_t>(a - b);
}

}  // namespace

// --- LinkClock ---

void LinkClock::WriteStamp(WireWriter& out, std::uint32_t now) const {
  // The stamp goes back as if it had just come, so that the time it lay here doesn't count. 0 = there was none.
  const std::uint32_t echo = _remoteStamp + (now - _stampedAt);
  // An echo that happens to come out as 0 is sent as 1, or it would be read as no stamp at all.
  out.Write(now, _hasStamp ? std::max(echo, 1u) : 0u);
}

void LinkClock::ReadStamp(WireReader& in, std::uint32_t now) {
  const std::uint32_t stamp = in.Read<std::uint32_t>();
  const std::uint32_t echo = in.Read<std::uint32_t>();
  // A packet that was overtaken bears an older stamp, which must not replace the newer one that is
  // echoed.
  if (!_hasStamp || Difference(stamp, _remoteStamp) >= 0) {
    _remoteStamp = stamp;
    _stampedAt = now;
    _hasStamp = true;
  }
  const std::int32_t delay = Difference(now, echo);
  if (echo == 0 || delay < -1 || delay > 60000) {
    return;
  }
  const std::int32_t sane = std::max(delay, 0);
  // Assumes that both ways take equally long. With stamp 5000, echo 900 and now 1000 the delay is
  // 100, so the other clock should show 5050 and the offset is 4050.
  const std::uint32_t offset = stamp + static_cast<std::uint32_t>(sane) / 2 - now;
  if (!_isKnown) {
    _isKnown = true;
    _delay = static_cast<float>(sane);
    _deviation = _delay / 2;
    _offset = offset;
    _sampledAt = _followedAt = now;
  } else {
    // Moving averages: with a delay of 100 and a deviation of 50, a sample of 180 gives 110 and
    // 57.5.
    const float error = static_cast<float>(sane) - _delay;
    _delay += error / 8;
    _deviation += (std::abs(error) - _deviation) / 4;
  }
  // Starts a new slot in the ring, overwriting the oldest. The cleared slot has the largest
  // possible delay, so the sample at hand surely fills it below.
  if (now - _sampledAt >= 500) {
    _newest = (_newest + 1) % _samples.size();
    _samples[_newest] = {};
    _sampledAt = now;
  }
  if (sane <= _samples[_newest].Delay) {
    _samples[_newest] = {sane, offset};
  }
}

void LinkClock::Follow(std::uint32_t now) {
  if (!_isKnown) {
    return;
  }
  const Sample& best = *std::ranges::min_element(_samples, {}, &Sample::Delay);
  const std::int32_t error = Difference(best.Offset, _offset);
  // One millisecond of correction for every 20 that passed, at most 10 per call. When less than 20
  // have passed the step is 0 and _followedAt stays, so that frequent calls still add up.
  const std::int32_t step = static_cast<std::int32_t>(std::min((now - _followedAt) / 20, 10u));
  if (error < -1000 || error > 1000) {
    // One of the clocks was set: no use in creeping there.
    const Sample newest = _samples[_newest];
    // The older samples must go, because one with a shorter delay would win the next search and
    // pull the offset back.
    _samples = {};
    _samples[_newest] = newest;
    _offset = newest.Offset;
    _followedAt = now;
  } else if (step > 0) {
    _offset += static_cast<std::uint32_t>(std::clamp(error, -step, step));
    _followedAt = now;
  }
}

// The average delay plus four deviations, so an unsteady line gets more time: 110 and 57.5 give
// 340. Before the first sample it is 300.
std::uint32_t LinkClock::Patience() const {
  return _isKnown ? std::clamp(static_cast<std::uint32_t>(_delay + 4 * _deviation), 100u, 3000u) : 300;
}

// --- Link ---

std::optional<Bytes> Link::Next() {
  if (_inbox.empty()) {
    return std::nullopt;
  }
  std::optional<Bytes> message = std::move(_inbox.front());
  _inbox.pop_front();
  return message;
}

void Link::Take(std::span<const std::uint8_t> message) {
  if (message.empty()) {
    throw ParseError("A message without content");
  }
  _inbox.emplace_back(message.begin(), message.end());
}

void Link::Heard(std::uint32_t now) {
  _heardAt = now;
  _hasHeard = true;
}

bool Link::Enqueue(std::uint8_t kind, std::span<const std::uint8_t> head, std::span<const std::uint8_t> message) {
  // The length counts the kind byte, the head and the message, but not itself. The limit below
  // counts just the bytes not yet taken from the queue.
  const std::size_t length = 1 + head.size() + message.size();
  if (message.size() > LONGEST_MESSAGE || _outgoing.size() - _outgoingDone + length > LONGEST_QUEUE) {
    return false;
  }
  WireWriter start;
  start.WriteLength(length);
  start.Write(kind);
  start.WriteBytes(head);
  // Dropping the used bytes only once they make up half of the buffer means that an erase moves no
  // more bytes than it frees.
  if (_outgoingDone > 0 && _outgoingDone * 2 >= _outgoing.size()) {
    _outgoing.erase(_outgoing.begin(), _outgoing.begin() + static_cast<std::ptrdiff_t>(_outgoingDone));
    _outgoingDone = 0;
  }
  _outgoing.insert(_outgoing.end(), start.Written().begin(), start.Written().end());
  _outgoing.insert(_outgoing.end(), message.begin(), message.end());
  return true;
}

// The bytes may end anywhere, even inside a length. An incomplete frame stays in _incoming and is
// read again from its length when more arrives. A broken link ignores all further input.
void Link::Append(std::span<const std::uint8_t> bytes, std::uint32_t now) {
  if (_isBroken) {
    return;
  }
  _incoming.insert(_incoming.end(), bytes.begin(), bytes.end());
  std::size_t done = 0;
  while (done < _incoming.size()) {
    WireReader in(std::span<const std::uint8_t>(_incoming).subspan(done));
    const std::size_t before = in.Left();
    std::size_t length = 0;
    try {
      length = in.ReadLength();
    } catch (const OutOfRange&) {
      break;  // the length itself is still on its way
    } catch (const Error&) {
      _isBroken = true;
      return;
    }
    // A frame needs at least its kind byte. The 16 extra bytes leave room for the kind and head,
    // which the limit on messages doesn't include.
    if (length == 0 || length > _longestIncoming + 16) {
      _isBroken = true;
      return;
    }
    if (length > in.Left()) {
      break;
    }
    // The difference is the size of the length prefix: with 2 bytes of prefix and a frame of 300,
    // done grows by 302. It must be taken before ReadBytes moves the reader on.
    done += before - in.Left() + length;
    try {
      // The frame is a view into _incoming, so Deliver must not change that buffer; Take copies
      // what it keeps.
      Deliver(in.ReadBytes(length), now);
    } catch (const Error&) {
      _isBroken = true;
      return;
    }
  }
  _incoming.erase(_incoming.begin(), _incoming.begin() + static_cast<std::ptrdiff_t>(done));
}

// --- DatagramLink ---
//
// A packet: id, time stamps, the number of the piece that is expected next, a bit for each of the 64 behind it; then
// any number of parts, each with its kind.

std::optional<std::uint64_t> DatagramLink::IdOf(std::span<const std::uint8_t> packet) {
  if (packet.size() < sizeof(std::uint64_t)) {
    return std::nullopt;
  }
  return WireReader(packet).Read<std::uint64_t>();
}

bool DatagramLink::IsFirst(std::span<const std::uint8_t> packet) {
  // 8 bytes of id, 8 of stamps, 4 for the expected number and 8 of confirmation bits, as
  // BeginPacket writes them. The 5 more are a kind and a piece number. This relies on Flush
  // putting pieces before other parts.
  constexpr std::size_t HEAD = 28;
  if (packet.size() < HEAD + 5) {
    return false;
  }
  WireReader in(packet.subspan(HEAD));
  return in.Read<std::uint8_t>() == PIECE && in.Read<std::uint32_t>() == 0;
}

bool DatagramLink::Send(std::span<const std::uint8_t> message, bool reliable, std::uint8_t channel) {
  if (reliable) {
    return Enqueue(MESSAGE, {}, message);
  }
  WireWriter head;
  // Counting up first makes the first number 1, which is newer than the 0 that the receiver starts
  // with.
  head.Write(channel, ++_lastSent[channel]);
  if (message.size() > _longestPacket - 64) {
    // Too long for one packet: it goes in pieces, and is still dropped when a newer one overtakes it.
    return Enqueue(SEQUENCED, head.Written(), message);
  }
  WireWriter part;
  part.Write(SEQUENCED);
  const std::size_t begin = part.BeginPart();
  part.WriteBytes(head.Written());
  part.WriteBytes(message);
  part.EndPart(begin);
  _unreliable.push_back(part.Take());
  return true;
}

void DatagramLink::Receive(std::span<const std::uint8_t> packet, std::uint32_t now) {
  try {
    WireReader in(packet);
    // A packet with a foreign id changes nothing, and doesn't count as a sign of life either.
    if (in.Read<std::uint64_t>() != _id) {
      return;
    }
    _clock.ReadStamp(in, now);
    const std::uint32_t expected = in.Read<std::uint32_t>();
    TakeConfirmation(expected, in.Read<std::uint64_t>(), now);
    Heard(now);
    while (in.Left() > 0 && !_isBroken) {
      switch (in.Read<std::uint8_t>()) {
        case SEQUENCED: {
          WireReader part = in.ReadPart();
          DeliverIfNewest(part);
          break;
        }
        case PIECE: {
          const std::uint32_t number = in.Read<std::uint32_t>();
          TakePiece(number, in.ReadBytes(in.Read<std::uint16_t>()), now);
          break;
        }
        case QUESTION:
          _owesAnswer = true;
          break;
        // Without knowing the kind there is no telling where the part ends, so the rest of the
        // packet is given up.
        default:
          return;
      }
    }
  } catch (const Error&) {
    // A damaged packet counts as lost.
  }
}

void DatagramLink::DeliverIfNewest(WireReader& in) {
  const std::uint8_t channel = in.Read<std::uint8_t>();
  const std::uint16_t number = in.Read<std::uint16_t>();
  // The signed 16-bit difference survives the wrap: 2 after 65535 gives 3 and is accepted, while a
  // repeated number gives 0 and is dropped.
  if (static_cast<std::int16_t>(number - _lastReceived[channel]) > 0) {
    _lastReceived[channel] = number;
    Take(in.ReadBytes(in.Left()));
  }
}

void DatagramLink::Deliver(std::span<const std::uint8_t> frame, std::uint32_t) {
  WireReader in(frame);
  switch (in.Read<std::uint8_t>()) {
    case MESSAGE:
      Take(frame.subspan(1));
      break;
    case SEQUENCED:
      DeliverIfNewest(in);
      break;
    default:
      throw ParseError("A frame of an unknown kind");
  }
}

void DatagramLink::TakeConfirmation(std::uint32_t expected, std::uint64_t ahead, std::uint32_t now) {
  // With _firstPiece 10 and three pieces, 10 to 13 pass; 9 wraps to a huge number and is refused.
  if (expected - _firstPiece > _pieces.size()) {
    return;  // older than what is known, or made up
  }
  for (std::size_t i = 0; i < _pieces.size(); ++i) {
    Piece& piece = _pieces[i];
    // Bit 0 stands for the piece after the expected one: expected 10 with bits 101 confirms
    // everything before 10, and also 11 and 13.
    const std::uint32_t behind = _firstPiece + static_cast<std::uint32_t>(i) - expected;
    const bool arrived =
        static_cast<std::int32_t>(behind) < 0 || (behind > 0 && behind <= WINDOW && (ahead >> (behind - 1) & 1) != 0);
    if (arrived && !piece.Arrived) {
      piece.Arrived = true;
      _progressAt = now;
      // Once a piece was sent twice, nobody can tell which copy arrived, so it says nothing about
      // the order on the wire.
      if (piece.Tries == 1 && Difference(piece.SentAt, _newestArrival) > 0) {
        _newestArrival = piece.SentAt;
      }
    }
  }
  // Pieces leave only from the front, because a piece's number is _firstPiece plus its index.
  while (!_pieces.empty() && _pieces.front().Arrived) {
    _pieces.pop_front();
    ++_firstPiece;
  }
}

void DatagramLink::TakePiece(std::uint32_t number, std::span<const std::uint8_t> content, std::uint32_t now) {
  // Even a known piece is answered: its confirmation may have been lost, and the sender would go
  // on repeating it.
  _owesAnswer = true;
  if (number - _expected >= WINDOW) {
    return;  // known already, or out of reach
  }
  std::optional<Bytes>& place = _ahead[number % WINDOW];
  if (!place) {
    place.emplace(content.begin(), content.end());
  }
  // Hands on the whole unbroken run. Each slot is emptied before _expected moves on, since the
  // piece 64 later will use it.
  while (std::optional<Bytes>& next = _ahead[_expected % WINDOW]) {
    const Bytes ready = std::move(*next);
    next.reset();
    ++_expected;
    Append(ready, now);
  }
}

std::uint32_t DatagramLink::SilentFor(std::uint32_t now) const {
  // Hearing isn't enough: what is sent must arrive too.
  const std::uint32_t stuck = _pieces.empty() ? 0 : now - _progressAt;
  return std::max(now - _heardAt, stuck);
}

void DatagramLink::CutPieces(std::uint32_t now) {
  // The 40 bytes cover the packet's head of 28 and the 7 in front of a piece.
  const std::size_t longestPiece = _longestPacket - 40;
  while (_pieces.size() < WINDOW && _outgoingDone < _outgoing.size()) {
    const auto begin = _outgoing.begin() + static_cast<std::ptrdiff_t>(_outgoingDone);
    const std::size_t length = std::min(_outgoing.size() - _outgoingDone, longestPiece);
    if (_pieces.empty()) {
      _progressAt = _newestArrival = now;  // what is long past looks like the future once the clock has wrapped
    }
    _pieces.emplace_back().Content.assign(begin, begin + static_cast<std::ptrdiff_t>(length));
    _outgoingDone += length;
  }
}

bool DatagramLink::IsDue(const Piece& piece, std::uint32_t now) const {
  if (piece.Arrived) {
    return false;
  }
  // Lost when pieces sent clearly later have arrived, or when no answer comes at all.
  const std::int32_t leeway = std::max(_clock.RoundTripTime() / 4, 10);
  // Sending again renews SentAt, so a repeated piece isn't due once more until something sent
  // later still arrives.
  if (piece.Tries == 0 || Difference(_newestArrival, piece.SentAt) > leeway) {
    return true;
  }
  // The pauses grow, but not beyond a second: a piece that gets lost some times in a row would make the link look dead.
  const std::uint32_t patience = _clock.Patience();
  // With a patience of 200 the pauses are 200, 400 and then 800; with 400 they are 400, 800 and
  // then 1000.
  return now - piece.SentAt >= std::max(patience, std::min(patience << std::min(piece.Tries - 1, 2), 1000u));
}

void DatagramLink::BeginPacket(std::uint32_t now) {
  std::uint64_t ahead = 0;
  // Starts at 1 because the slot of _expected itself is empty: TakePiece passes on whatever lands
  // there.
  for (std::uint32_t i = 1; i < WINDOW; ++i) {
    if (_ahead[(_expected + i) % WINDOW]) {
      ahead |= std::uint64_t{1} << (i - 1);
    }
  }
  _packet.Clear();
  _packet.Write(_id);
  _clock.WriteStamp(_packet, now);
  _packet.Write(_expected, ahead);
}

void DatagramLink::Flush(std::uint32_t now, const Output& output) {
  _clock.Follow(now);
  CutPieces(now);
  bool isBegun = false;
  // What the output took is not looked at: a lost piece becomes due again, and other parts may get
  // lost.
  const auto send = [&] {
    output(_packet.Written());
    _sentAt = now;
    isBegun = false;
  };
  const auto makeRoom = [&](std::size_t length) {
    if (isBegun && _packet.Size() + length > _longestPacket) {
      send();
    }
    if (!isBegun) {
      BeginPacket(now);
      isBegun = true;
    }
  };
  for (std::size_t i = 0; i < _pieces.size(); ++i) {
    Piece& piece = _pieces[i];
    if (IsDue(piece, now)) {
      // Kind, number and size take 1, 4 and 2 bytes.
      makeRoom(piece.Content.size() + 7);
      _packet.Write(PIECE, _firstPiece + static_cast<std::uint32_t>(i),
                    static_cast<std::uint16_t>(piece.Content.size()));
      _packet.WriteBytes(piece.Content);
      piece.SentAt = now;
      ++piece.Tries;
    }
  }
  for (const Bytes& part : _unreliable) {
    makeRoom(part.size());
    _packet.WriteBytes(part);
  }
  _unreliable.clear();
  if (_asksForTime) {
    makeRoom(1);
    _packet.Write(QUESTION);
  }
  // A packet with nothing but its head still carries confirmations and stamps.
  if (isBegun || _owesAnswer || now - _sentAt >= PULSE) {
    makeRoom(0);
    send();
  }
  _asksForTime = _owesAnswer = false;
}

// --- StreamLink ---

StreamLink::StreamLink(std::uint32_t now) : Link(now) {
  WriteStamp(QUESTION, now);
}

bool StreamLink::Send(std::span<const std::uint8_t> message, bool, std::uint8_t) {
  return Enqueue(MESSAGE, {}, message);
}

void StreamLink::Receive(std::span<const std::uint8_t> bytes, std::uint32_t now) {
  Heard(now);
  Append(bytes, now);
}

void StreamLink::Deliver(std::span<const std::uint8_t> frame, std::uint32_t now) {
  WireReader in(frame);
  switch (in.Read<std::uint8_t>()) {
    case MESSAGE:
      Take(frame.subspan(1));
      break;
    case STAMP:
      _clock.ReadStamp(in, now);
      break;
    case QUESTION:
      // Read first, so that the answer echoes the stamp that just came.
      _clock.ReadStamp(in, now);
      WriteStamp(STAMP, now);  // at once, so that the other end knows the time before it gets any later message
      break;
    default:
      // Browsers let a page send a request to any port of this machine, and what it likes behind the head.
      throw ParseError("A frame of an unknown kind");
  }
}

void StreamLink::WriteStamp(std::uint8_t kind, std::uint32_t now) {
  WireWriter stamp;
  _clock.WriteStamp(stamp, now);
  Enqueue(kind, {}, stamp.Written());
}

void StreamLink::Flush(std::uint32_t now, const Output& output) {
  _clock.Follow(now);
  // Here _sentAt tells when the last question was queued, so a busy stream asks once per PULSE
  // too.
  if (_asksForTime || now - _sentAt >= PULSE) {
    WriteStamp(QUESTION, now);
    _asksForTime = false;
    _sentAt = now;
  }
  while (_outgoingDone < _outgoing.size()) {
    const std::size_t taken = output(std::span<const std::uint8_t>(_outgoing).subspan(_outgoingDone));
    // The output takes no more for now; the rest waits for the next Flush.
    if (taken == 0) {
      return;
    }
    _outgoingDone += taken;
  }
  _outgoing.clear();
  _outgoingDone = 0;
}

std::unique_ptr<Link> MakeLink(ConnectionProtocol protocol, std::uint64_t id, std::uint32_t now) {
  if (protocol == ConnectionProtocol::Udp) {
    return std::make_unique<DatagramLink>(id, now);
  }
  return std::make_unique<StreamLink>(now);
}

}  // namespace engine
