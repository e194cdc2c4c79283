#pragma once

#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A regular expression over UTF-8, character by character, with named groups. Build it once and keep it; several
// threads may search with it at a time.
class Regex {
 public:
  enum class Case { Exact, Ignore };

  class Match {
   public:
    // In bytes.
    std::size_t Position() const { return _position; }
    std::size_t Length() const { return Text().size(); }
    const std::string& Text() const { return _groups.front(); }
    // Empty when the group took no part. Throws KeyMissing when the expression has no such group.
    const std::string& Group(std::size_t number) const;
    const std::string& Group(std::string_view name) const;

   private:
    friend class Regex;
    std::size_t _position = 0;
    std::vector<std::string> _groups;
    std::shared_ptr<const std::vector<std::pair<std::string, std::size_t>>> _names;
  };

  // Throws ParseError for a bad expression.
  explicit Regex(std::string_view pattern, Case letters = Case::Exact);

  // All of these throw InvalidOperation when a text takes an absurd number of steps.
  std::optional<Match> Find(std::string_view text, std::size_t from = 0) const;
  std::vector<Match> FindAll(std::string_view text) const;
  bool IsIn(std::string_view text) const;
  // The whole text, not just a part of it.
  bool Fits(std::string_view text) const;
  // The replacement is plain text.
  std::string Replace(std::string_view text, std::string_view replacement) const;

 private:
  struct Program;
  class Search;
  Match Read(const Search& search) const;

  std::shared_ptr<const Program> _program;
};

}  // namespace engine
