// Compiles a pattern once and searches UTF-8 texts with PCRE2. The constructor fills a Program
// that stays unchanged afterwards, and a search brings its own match data, so threads can share
// one Regex. Run does a single match, Each repeats it through the text, and Read copies what was
// found into a Match before the next run overwrites it. The code unit width must be defined before
// the PCRE2 header, as it picks the 8-bit functions.
#define PCRE2_CODE_UNIT_WIDTH 8
#include "engine/text/Regex.h"

#include <pcre2.h>

#include <array>

#include "engine/core/Error.h"
#include "engine/text/Unicode.h"

namespace engine {

namespace {

using GroupNames = std::vector<std::pair<std::string, std::size_t>>;

struct FreeCode {
  void operator()(pcre2_code* code) const { pcre2_code_free(code); }
};
struct FreeMatch {
  void operator()(pcre2_match_data* data) const { pcre2_match_data_free(data); }
};

// Texts come from other players: one that makes a pattern go round in circles costs a fraction of a second at most.
pcre2_match_context* Limits() {
  struct Free {
    void operator()(pcre2_match_context* context) const { pcre2_match_context_free(context); }
  };
  // Made at the first call and only read after that, so all searches share it. A match that goes
  // over the limit comes back as an error code, which Run turns into an exception.
  static const std::unique_ptr<pcre2_match_context, Free> LIMITS = [] {
    std::unique_ptr<pcre2_match_context, Free> context(pcre2_match_context_create(nullptr));
    pcre2_set_match_limit(context.get(), 1'000'000);
    return context;
  }();
  return LIMITS.get();
}

// The library takes sound UTF-8 only: a broken byte becomes a zero, so that all places stay the same. Nothing when the
// text is sound as it is.
std::string Mended(std::string_view text) {
  std::string mended;
  for (std::size_t place = 0; place < text.size();) {
    const std::size_t start = place;
    // A sound U+FFFD gives BROKEN too, but takes three bytes; only a broken byte moves the place
    // by just one.
    if (NextCodePoint(text, place) == BROKEN && place == start + 1) {
      if (mended.empty()) {
        mended = text;
      }
      mended[start] = '\0';
    }
  }
  return mended;
}

std::string ErrorText(int error) {
  std::array<PCRE2_UCHAR, 256> text{};
  pcre2_get_error_message(error, text.data(), text.size());
  return reinterpret_cast<const char*>(text.data());
}

// The table belongs to the compiled code, so the names are copied out of it. A number has its high
// byte first: the bytes 1 and 2 give group 258.
GroupNames ReadNames(const pcre2_code* code) {
  std::uint32_t count = 0;
  std::uint32_t entrySize = 0;
  PCRE2_SPTR table = nullptr;
  pcre2_pattern_info(code, PCRE2_INFO_NAMECOUNT, &count);
  pcre2_pattern_info(code, PCRE2_INFO_NAMEENTRYSIZE, &entrySize);
  pcre2_pattern_info(code, PCRE2_INFO_NAMETABLE, &table);
  GroupNames names;
  for (std::uint32_t i = 0; i < count; ++i, table += entrySize) {
    // Two bytes of number, then the name.
    names.emplace_back(reinterpret_cast<const char*>(table + 2), table[0] << 8 | table[1]);
  }
  return names;
}

}  // namespace

struct Regex::Program {
  std::unique_ptr<pcre2_code, FreeCode> Code;
  std::shared_ptr<const GroupNames> Names;
};

// One text that is searched, and the match found last.
class Regex::Search {
 public:
  // The text is only viewed and must outlive the search. Match data made from the pattern has room
  // for all its groups, so GroupCount doesn't depend on which of them took part.
  Search(const Program& program, std::string_view text)
      : _code(program.Code.get()),
        _text(text),
        _mended(Mended(text)),
        _data(pcre2_match_data_create_from_pattern(_code, nullptr)) {}

  bool Run(std::size_t from, std::uint32_t options = 0) {
    if (from > _text.size()) {
      return false;
    }
    // A search starts between characters; without a check of its own, since that would read the whole text for each
    // match.
    const std::string_view searched = _mended.empty() ? _text : _mended;
    // In a two-byte character at 0, a start at 1 moves on to 2. Broken bytes are zeros by now and
    // stop the loop.
    while (from < searched.size() && (searched[from] & 0xC0) == 0x80) {
      ++from;
    }
    const int result = pcre2_match(_code, reinterpret_cast<PCRE2_SPTR>(searched.data()), searched.size(), from,
                                   options | PCRE2_NO_UTF_CHECK, _data.get(), Limits());
    if (result < 0 && result != PCRE2_ERROR_NOMATCH) {
      throw InvalidOperation("The search was given up: " + ErrorText(result));
    }
    return result >= 0;
  }

  // Calls back for each match from the left; they don't overlap.
  template <class Visit>
  void Each(Visit visit) {
    std::size_t from = 0;
    std::uint32_t options = 0;
    // With x* on "ab", the empty match at 0 is followed by a search from 0 that refuses an empty
    // one there. It finds the one at 1, and the next search the one at 2.
    while (Run(from, options)) {
      visit();
      // An empty match must not be found for ever.
      options = Start() == End() ? PCRE2_NOTEMPTY_ATSTART : 0;
      from = End();
    }
  }

  std::size_t Start(std::size_t group = 0) const { return pcre2_get_ovector_pointer(_data.get())[group * 2]; }
  std::size_t End(std::size_t group = 0) const { return pcre2_get_ovector_pointer(_data.get())[group * 2 + 1]; }
  std::size_t GroupCount() const { return pcre2_get_ovector_count(_data.get()); }
  // Cut from the original text, not from the mended copy, so broken bytes come back as they were.
  std::string Text(std::size_t group) const {
    return Start(group) == PCRE2_UNSET ? "" : std::string(_text.substr(Start(group), End(group) - Start(group)));
  }

 private:
  const pcre2_code* _code;
  std::string_view _text;
  std::string _mended;
  std::unique_ptr<pcre2_match_data, FreeMatch> _data;
};

Regex::Regex(std::string_view pattern, Case letters) {
  int error = 0;
  std::size_t place = 0;
  const std::uint32_t options = PCRE2_UTF | PCRE2_UCP | (letters == Case::Ignore ? PCRE2_CASELESS : 0);
  auto program = std::make_shared<Program>();
  program->Code.reset(
      pcre2_compile(reinterpret_cast<PCRE2_SPTR>(pattern.data()), pattern.size(), options, &error, &place, nullptr));
  if (program->Code == nullptr) {
    throw ParseError("Bad regular expression at " + std::to_string(place) + ": " + ErrorText(error));
  }
  program->Names = std::make_shared<const GroupNames>(ReadNames(program->Code.get()));
  _program = std::move(program);
}

const std::string& Regex::Match::Group(std::size_t number) const {
  if (number >= _groups.size()) {
    throw KeyMissing("The expression has no group " + std::to_string(number));
  }
  return _groups[number];
}

const std::string& Regex::Match::Group(std::string_view name) const {
  for (const auto& [known, number] : *_names) {
    if (known == name) {
      // Needs no range check: Read fills a slot for each group of the pattern.
      return _groups[number];
    }
  }
  throw KeyMissing("The expression has no group " + std::string(name));
}

Regex::Match Regex::Read(const Search& search) const {
  Match match;
  match._position = search.Start();
  // Shared, so that a match can still look up names when its Regex is gone.
  match._names = _program->Names;
  for (std::size_t i = 0; i < search.GroupCount(); ++i) {
    match._groups.push_back(search.Text(i));
  }
  return match;
}

std::optional<Regex::Match> Regex::Find(std::string_view text, std::size_t from) const {
  Search search(*_program, text);
  return search.Run(from) ? std::optional(Read(search)) : std::nullopt;
}

std::vector<Regex::Match> Regex::FindAll(std::string_view text) const {
  std::vector<Match> matches;
  Search search(*_program, text);
  search.Each([&] { matches.push_back(Read(search)); });
  return matches;
}

bool Regex::IsIn(std::string_view text) const {
  return Search(*_program, text).Run(0);
}

// Both ends are tied within the match itself, so other ways are tried: a|ab fits "ab", although a
// plain search would be content with "a".
bool Regex::Fits(std::string_view text) const {
  return Search(*_program, text).Run(0, PCRE2_ANCHORED | PCRE2_ENDANCHORED);
}

std::string Regex::Replace(std::string_view text, std::string_view replacement) const {
  std::string result;
  std::size_t copied = 0;
  Search search(*_program, text);
  // With \d+ on "a1b22" and the replacement "-", copied goes from 0 to 2 to 5 and the result is
  // "a-b-".
  search.Each([&] {
    result += text.substr(copied, search.Start() - copied);
    result += replacement;
    copied = search.End();
  });
  result += text.substr(copied);
  return result;
}

}  // namespace engine
