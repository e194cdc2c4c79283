/*
 * Checks how values that carry their type at run time are stored, compared, converted, shown as
 * text and turned into bytes and back. Several tests use RoundTrip, which encodes a value, decodes
 * the same bytes and demands that none are left. The fixture registers Vec3 and Letter under a
 * code each, since a type of one's own can't be encoded without one. Other tests hand Decode bytes
 * they have put together themselves, to see that it refuses damage and isn't slowed down by
 * ill-chosen keys.
 */
#include "engine/realtime/Values.h"

#include <ctime>

#include "engine/core/Error.h"
#include "engine/math/Vectors.h"
#include "engine/realtime/CustomType.h"
#include "engine/realtime/Messages.h"
#include "tests/support/Support.h"

namespace engine {
namespace {

// Blue doesn't fit into a byte: 258 is 256 + 2, so as a table key it turns into the byte 2.
enum class Team { None = 0, Red = 1, Blue = 258 };

// Larger than a value keeps within itself, and with a text of its own.
struct Letter {
  std::string Words;
  // Value::ToText calls this for a registered type, also for each element of a list.
  std::string ToText() const { return "Letter of " + Words; }
};

class ValuesTest : public test::EngineTest {
 protected:
  ValuesTest() {
    // The fixture is built anew for each test while registrations last as long as the process, so
    // repeating one has to be allowed.
    for (int i = 0; i < 2; ++i) {  // twice is harmless
      // Writer and reader must handle the members in the same order, as nothing in the bytes names
      // them.
      Register<Vec3>(
          255, [](WireWriter& out, const Vec3& v) { out.Write(v.x, v.y, v.z); },
          [](WireReader& in) {
            Vec3 v;
            in.Read(v.x, v.y, v.z);
            return v;
          });
      // Words is written as a complete value with its type, so the reader needs Decode and can't
      // read bare characters.
      Register<Letter>(
          254, [](WireWriter& out, const Letter& letter) { Encode(out, letter.Words); },
          [](WireReader& in) { return Letter{Decode(in).Get<std::string>()}; });
    }
  }

  static Value RoundTrip(const Value& value) {
    WireWriter out;
    Encode(out, value);
    WireReader in(out.Written());
    Value result = Decode(in);
    // A reader that takes too little could still give an equal value; the bytes left over betray
    // it.
    EXPECT_EQ(in.Left(), 0u);
    return result;
  }
};

TEST_F(ValuesTest, ExactTypesSurviveTheRoundTrip) {
  const Table table{{Team::Red, 1}, {5, "int"}, {std::uint8_t{5}, "byte"}, {"text", nullptr}, {2.5f, Table{}}};
  const Parameters parameters{{245, table}, {1, std::uint8_t{9}}};
  // The numbers need their types: -70000 doesn't fit into 16 bits, nor 1 << 40 into 32. The empty
  // list at the end has no element to tell its type, so the bytes have to say it separately.
  const std::vector<Value> values{
      nullptr,
      true,
      std::uint8_t{200},
      std::int16_t{-5},
      -70000,
      std::int64_t{1} << 40,
      1.1f,
      1.1,
      "",
      "text",
      Vec3(1, 2, 3),
      Letter{"a friend"},
      table,
      parameters,
      Dictionary<std::int32_t, Table>{{-1, table}},
      Dictionary<std::uint8_t, Table>{{7, table}},
      Dictionary<std::int16_t, std::int16_t>{{-1, 1}},
      Dictionary<std::string, Value>{{"a", 1}},
      Bytes{1, 2, 3},
      std::vector<std::int32_t>{-1, 2},
      std::vector<Value>{1, "a", nullptr, std::vector<Value>{}},
      std::vector<std::string>{"a", ""},
      std::vector<Table>{table, {}},
      std::vector<Parameters>{parameters},
      std::vector<Vec3>{{1, 2, 3}, {}},
      std::vector<Letter>{{"x"}},
      std::vector<Vec3>{},
  };
  for (const Value& value : values) {
    const Value back = RoundTrip(value);
    EXPECT_EQ(back.Type(), value.Type()) << value.TypeName();
    EXPECT_EQ(back, value) << value.TypeName();
    EXPECT_EQ(back.ToText(), value.ToText());
  }
  EXPECT_EQ(RoundTrip(Vec3(1, 2, 3)).Get<Vec3>().z, 3);
  // Index 11 is the Letter above; an entry inserted before it shifts the index.
  EXPECT_EQ(RoundTrip(values[11]).Get<Letter>().Words, "a friend");
  // The type counts in a comparison: 1 as an int isn't 1 as a 16-bit number, and an empty text
  // isn't null.
  EXPECT_NE(Value(1), Value(std::int16_t{1}));
  EXPECT_NE(Value(""), Value());
}

TEST_F(ValuesTest, KeysHaveTypesAndKeepTheirOrder) {
  Table table;
  table[5] = "int";
  table[std::uint8_t{5}] = "byte";
  table["five"] = 5;
  table[Team::Blue] = "cut to one byte";
  for (int i = 100; i < 200; ++i) {
    table[i] = i;
  }
  table[5] = "changed in its place";

  const Table back = RoundTrip(table).Get<Table>();
  // 100 numbers and four other keys: the int 5, the byte 5, "five" and Team::Blue. The second
  // write to the int 5 adds none.
  EXPECT_EQ(back.Count(), 104u);
  // The int 5 was inserted first and stays in front, though its value was replaced later and the
  // table went through bytes.
  EXPECT_EQ(back.begin()->second.Get<std::string>(), "changed in its place");
  EXPECT_EQ(back.Get<std::string>(std::uint8_t{5}), "byte");
  EXPECT_EQ(back.Get<int>("five"), 5);
  // This is Team::Blue, cut to the byte 2. The int 2 is a different key and was not set.
  EXPECT_TRUE(back.Has(std::uint8_t{2}));
  EXPECT_FALSE(back.Has(2));
  EXPECT_EQ(back.Get<int>(150), 150);
  EXPECT_THROW(TableKey{Value()}, BadCast);
}

TEST_F(ValuesTest, AbsentNullAndEmptyDiffer) {
  const Table table{{std::uint8_t{1}, nullptr}, {std::uint8_t{2}, Bytes{}}};
  const Parameters parameters{{1, nullptr}, {2, Bytes{}}};

  // A Table answers a missing key with null, Parameters throw.
  EXPECT_TRUE(table.At(std::uint8_t{3}).IsNull());
  EXPECT_THROW(parameters.At(3), KeyMissing);
  // The missing key gives null, and null isn't an int, hence BadCast and not KeyMissing.
  EXPECT_THROW(table.Get<int>(std::uint8_t{3}), BadCast);
  EXPECT_TRUE(parameters.Has(1));
  // Find returns a null pointer for a stored null just as for a missing key; Has tells the two
  // apart. A value of another type throws instead.
  EXPECT_EQ(parameters.Find<Bytes>(1), nullptr);
  ASSERT_NE(parameters.Find<Bytes>(2), nullptr);
  EXPECT_TRUE(parameters.Find<Bytes>(2)->empty());
  EXPECT_THROW(parameters.Find<int>(2), BadCast);

  const EventData event{7, parameters};
  // Unlike Parameters::At, the event's own operator gives null for a missing key.
  EXPECT_TRUE(event[99].IsNull());
}

TEST_F(ValuesTest, FieldsAreFilledWhenTheirKeyIsThere) {
  const Parameters parameters{{1, std::uint8_t{1}}, {2, 300}, {3, std::int16_t{9}}, {4, Vec3(1, 2, 3)}};
  Team team = Team::None;
  std::uint8_t actor = 0;
  std::optional<std::int16_t> ping;
  std::optional<int> none;
  Vec3 position;
  // The type in angle brackets is the one the value is stored as; the result is then cast to the
  // field, here from a byte to Team.
  EXPECT_TRUE(parameters.Read<std::uint8_t>(1, team));
  EXPECT_TRUE(parameters.Read<int>(2, actor));
  EXPECT_TRUE(parameters.Read(3, ping));
  EXPECT_TRUE(parameters.Read(4, position));
  EXPECT_FALSE(parameters.Read(5, none));
  EXPECT_EQ(team, Team::Red);
  // 300 was stored as an int and cut to the byte: 300 - 256 = 44.
  EXPECT_EQ(actor, 44);
  EXPECT_EQ(ping, 9);
  EXPECT_EQ(position.y, 2);
  EXPECT_FALSE(none);
  // Without a named type the stored one must match the field: 300 is an int, ping holds 16 bits.
  EXPECT_THROW(parameters.Read(2, ping), BadCast);

  Parameters sent;
  // ping still holds 9 after the failed Read, so it is set; none is empty and leaves no key
  // behind.
  sent.SetIfGiven(1, ping);
  sent.SetIfGiven(2, none);
  EXPECT_EQ(sent, (Parameters{{1, std::int16_t{9}}}));
}

TEST_F(ValuesTest, NumbersConvert) {
  // Halves go to the even neighbour: 2.5 becomes 2, 3.5 becomes 4 and -2.5 becomes -2.
  EXPECT_EQ(Value(2.5f).Convert<int>(), 2);
  EXPECT_EQ(Value(3.5).Convert<int>(), 4);
  EXPECT_EQ(Value(-2.5).Convert<std::int64_t>(), -2);
  // The largest double below one half. Adding 0.5 and cutting off would give 1, since the sum is
  // rounded up.
  EXPECT_EQ(Value(0.49999999999999994).Convert<int>(), 0);
  EXPECT_EQ(Value("-12").Convert<std::int16_t>(), -12);
  EXPECT_EQ(Value(true).Convert<float>(), 1);
  EXPECT_EQ(Value().Convert<int>(), 0);
  EXPECT_EQ(Value(7).Convert<double>(), 7);
  EXPECT_TRUE(Value("True").Convert<bool>());
  // Low keeps the lowest bits where Convert would throw: 300 - 256 = 44, and -1 has all bits set,
  // which makes 255.
  EXPECT_EQ(Value(300).Low<std::uint8_t>(), 44);
  EXPECT_EQ(Value(std::int64_t{-1}).Low<std::uint8_t>(), 255);

  EXPECT_THROW(Value(300).Convert<std::uint8_t>(), Overflow);
  EXPECT_THROW(Value(-1).Convert<std::uint8_t>(), Overflow);
  // Casting NaN or 1e300 to an integer is undefined in C++, so Convert has to check the range
  // before it casts.
  EXPECT_THROW(Value(std::nan("")).Convert<int>(), Overflow);
  EXPECT_THROW(Value(1e300).Convert<std::int64_t>(), Overflow);
  EXPECT_THROW(Value("99999999999999999999").Convert<int>(), Overflow);
  EXPECT_THROW(Value("12x").Convert<int>(), FormatError);
  EXPECT_THROW(Value(Table{}).Convert<int>(), BadCast);
  EXPECT_THROW(Value(1.5f).Low<int>(), BadCast);
}

TEST_F(ValuesTest, TextHidesSecrets) {
  const OperationRequest request{5,
                                 {{240, "session"},
                                  {30, std::vector<std::string>{"signature"}},
                                  {2, "token"},
                                  {239, 7},
                                  {245, Table{{std::uint8_t{12}, Bytes{77}}, {"a", true}, {3, 1.5f}}}}};
  // Key 2 is hidden because the caller names it. 240, 30 and the byte 12 in the nested table are
  // hidden unasked, and a list keeps its brackets around the stars.
  EXPECT_EQ(request.ToText({2}),
            "OperationRequest 5: {240: ***, 30: [***], 2: ***, 239: 7, 245: {12: ***, a: True, 3: 1.5}}");
  EXPECT_NE(request.ToText().find("token"), std::string::npos);
  EXPECT_EQ(OperationResponse({9, -1, "why", {}}).ToText(),
            "OperationResponse 9: ReturnCode=-1, DebugMessage=why, Parameters=null");
  EXPECT_EQ(Value(std::vector<Letter>{{"a"}, {"b"}}).ToText(), "[Letter of a, Letter of b]");
}

TEST_F(ValuesTest, CustomReadersStayWithinTheirBytes) {
  struct Wide {
    int A = 0;
  };
  // Static, so that the reader can use it without a capture, and still after this test, as the
  // registration remains.
  static int wanted = 0;
  Register<Wide>(
      253, [](WireWriter& out, const Wide& wide) { out.Write(wide.A); },
      [](WireReader& in) {
        for (int i = 0; i < wanted; ++i) {
          in.Read<std::uint8_t>();
        }
        return Wide{wanted};
      });
  const std::vector<Value> values{Wide{1}, "next"};
  wanted = 2;  // what it leaves is skipped
  EXPECT_EQ(RoundTrip(values).Get<std::vector<Value>>()[1].Get<std::string>(), "next");
  // Wide has written four bytes. The fifth read must fail although the bytes of "next" follow, or
  // a reader could eat into its neighbour.
  wanted = 5;
  EXPECT_THROW(RoundTrip(values), OutOfRange);
  wanted = 0;  // later tests of this process may meet the type

  // Repeating a registration is harmless, but contradicting one isn't: 253 belongs to Wide, and
  // Letter already has 254.
  EXPECT_THROW(Register<Letter>(253, nullptr, nullptr), InvalidOperation);
  struct Unknown {};
  WireWriter out;
  EXPECT_THROW(Encode(out, Unknown{}), InvalidOperation);
}

TEST_F(ValuesTest, ChosenKeysDontStallTheDecoder) {
  constexpr std::int64_t COUNT = 60000;
  // Filled just to learn how many buckets a map of this size ends up with.
  std::unordered_map<std::int64_t, int> plain;
  for (std::int64_t i = 0; i < COUNT; ++i) {
    plain[i] = 0;
  }
  // In a plain hash map all of these share one bucket.
  WireWriter out;
  // A table written by hand: its type, the count, then each key followed by a null.
  out.Write(std::uint8_t{9});
  out.WriteLength(COUNT);
  for (std::int64_t i = 0; i < COUNT; ++i) {
    Encode(out, i * static_cast<std::int64_t>(plain.bucket_count()));
    Encode(out, nullptr);
  }
  const std::clock_t before = std::clock();
  WireReader in(out.Written());
  EXPECT_EQ(Decode(in).Get<Table>().Count(), static_cast<std::size_t>(COUNT));
  // If all keys met in one bucket, inserting them would take about 60000 * 60000 / 2, or 1.8
  // thousand million, comparisons. std::clock counts processor time, so a wait for other programs
  // doesn't spoil the result.
  EXPECT_LT(std::clock() - before, 3 * CLOCKS_PER_SEC);
}

TEST_F(ValuesTest, DamagedMessagesAreRefused) {
  const std::vector<Bytes> messages{
      {},                                   // nothing at all
      {8, 0x80},                            // half a length
      {8, 5, 'a'},                          // a short text
      {16, 4, 0xFF, 0xFF, 0xFF, 0xFF, 15},  // four thousand million numbers
      {16, 15, 0xFF, 0xFF, 3},              // more values than bytes
      {9, 1, 0, 0},                         // null as a key
      {9, 1, 9, 0, 0},                      // a table as a key
      {16, 1, 1, 1},                        // an array of bools
      {16, 16, 4, 0},                       // an array of arrays
      {200},                                // no such type
  };
  for (const Bytes& message : messages) {
    WireReader in(message);
    // Which exception comes depends on the damage; whatever derives from Error will do.
    EXPECT_THROW(Decode(in), Error) << Value(message).ToText();
  }
  // 100000 lists, each inside the one before. A decoder that calls itself for every level without
  // a limit would exhaust the stack instead of throwing.
  Bytes deep;
  for (int i = 0; i < 100000; ++i) {
    deep.insert(deep.end(), {16, 15, 1});
  }
  WireReader in(deep);
  EXPECT_THROW(Decode(in), ParseError);
}

}  // namespace
}  // namespace engine
