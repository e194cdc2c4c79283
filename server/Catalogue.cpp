/*
 * Loads the content folder's text tables into JSON rows and answers questions about them. The
 * constructor reads the files twice, first the sections with names and then the lists, because
 * cells may use names in place of numbers. A list's head line becomes Columns; each later line
 * passes through Replace, which puts in the changes given at the start, and then through AddRow,
 * which converts cells with ValueOf. Cells without a key are kept as notes beside the rows, under
 * the same index. Terms joins such notes with the Russian list into the text of a language file.
 */
#include "server/Catalogue.h"

#include <cmath>
#include <filesystem>
#include <fstream>
#include <set>

#include "data/config/GameModeType.h"

namespace server {
namespace {

// Cells are parted by two blanks or more.
std::vector<std::string> SplitCells(const std::string& line) {
  // A single blank stays inside a cell: "gun game  3" gives "gun game" and "3".
  std::vector<std::string> cells;
  std::size_t begin = line.find_first_not_of(' ');
  while (begin != std::string::npos) {
    const std::size_t end = std::min(line.find("  ", begin), line.size());
    cells.push_back(line.substr(begin, end - begin));
    begin = line.find_first_not_of(' ', end);
  }
  return cells;
}

std::vector<std::string> SplitList(const std::string& text) {
  std::vector<std::string> parts;
  std::istringstream stream(text);
  for (std::string part; std::getline(stream, part, ',');) {
    // Blanks after a comma are dropped, those before it stay. For a part of blanks alone the
    // search gives npos, which the minimum turns into an empty text.
    parts.push_back(part.substr(std::min(part.find_first_not_of(' '), part.size())));
  }
  return parts;
}

std::runtime_error Unknown(const std::string& what, const std::string& text) {
  return std::runtime_error("unknown " + what + " \"" + text + "\"");
}

int WholeNumber(const std::string& text, const std::string& what = "number") {
  try {
    std::size_t used = 0;
    // std::stoi is content with the digits at the front, so "12x" would pass as 12 without the
    // comparison. A number too big for int lands in the same error, since out_of_range is a
    // logic_error too.
    if (const int number = std::stoi(text, &used); used == text.size()) {
      return number;
    }
  } catch (const std::logic_error&) {  // it says only "stoi"
  }
  throw Unknown(what, text);
}

// Other editors begin a file with a mark of their own, and end its lines with one more character.
bool ReadLine(std::istream& stream, std::string& line) {
  // Asked before the line is read, as the position has moved on afterwards.
  const bool isFirst = stream.tellg() == 0;
  if (!std::getline(stream, line)) {
    return false;
  }
  line.erase(0, isFirst && line.starts_with("\xEF\xBB\xBF") ? 3 : 0);
  // For a line of nothing but such characters the search gives npos, and adding 1 makes it 0, so
  // the whole line is erased.
  line.erase(line.find_last_not_of('\r') + 1);
  return true;
}

// A map without a base is closed. All others need a way for the helicopter.
void CheckPlaces(const Json& places) {
  // The kinds are gathered for each map first, so the order of the rows doesn't matter.
  std::map<std::string, std::set<std::string>> kinds;
  for (const Json& place : places) {
    kinds[place["map"]].insert(place["kind"].get<std::string>());
  }
  for (const auto& [map, own] : kinds) {
    if (own.contains("base") && !own.contains("flight")) {
      throw std::runtime_error("[places] needs \"flight\" for the map " + map);
    }
  }
}

}  // namespace

Json ParsePrice(const std::string& text) {
  static const std::map<std::string, char> CURRENCIES = {
      {"credits", 'v'}, {"gold", 'r'}, {"keys", 'p'}, {"points", 's'}, {"fragments", 'b'}};
  // Of things that are used up, the durations stand for packs.
  static const std::map<std::string, std::string> DURATIONS = {{"", "P"},         {"a day", "1"},  {"a week", "7"},
                                                               {"a month", "30"}, {"for 10", "1"}, {"for 30", "7"},
                                                               {"for 50", "30"},  {"for 100", "P"}};
  Json price = Json::object();
  // Each part gives one key, made of "t", the duration and the currency: "500 gold a day" becomes
  // "t1r" with 500, and "300 credits" becomes "tPv" with 300. If the amount can't be read, the
  // currency stays empty and the part is refused below.
  for (const std::string& part : SplitList(text)) {
    std::istringstream words(part);
    unsigned amount = 0;
    std::string currency;
    std::string duration;
    words >> amount >> currency >> std::ws;
    // The duration is the rest of the text, because it may hold blanks itself, as "a week" does.
    std::getline(words, duration);
    if (!CURRENCIES.contains(currency) || !DURATIONS.contains(duration)) {
      throw Unknown("price", part);
    }
    price["t" + DURATIONS.at(duration) + CURRENCIES.at(currency)] = amount;
  }
  return price;
}

// "label=key/kind"; without a key it is a note, without a label every row gets the value: "=key:value".
struct Catalogue::Column {
  explicit Column(const std::string& head) {
    // "level=lv/byte" gives the label "level", the key "lv" and the kind "byte". "=n:#" gives an
    // empty label, the key "n" and the constant "#". Only the first "/" or ":" after the equals
    // sign parts the text.
    const std::size_t equals = head.find('=');
    Label = head.substr(0, equals);
    if (equals != std::string::npos) {
      const std::size_t end = head.find_first_of("/:", equals);
      Key = head.substr(equals + 1, end == std::string::npos ? end : end - equals - 1);
      if (end != std::string::npos) {
        (head[end] == '/' ? Kind : Constant) = head.substr(end + 1);
      }
    }
  }
  std::string Label;
  std::string Key;
  std::string Kind;
  std::string Constant;
};

// Takes "list/row/column=cell", where the column may be left out: "battle rules/speed=5" changes
// the column "value" of the row "speed". Only the first equals sign parts place and cell, so the
// cell may contain more of them.
Catalogue::Replacement::Replacement(const std::string& change) {
  std::istringstream text(change);
  std::string place;
  std::getline(text, place, '=');
  std::getline(text, Cell);
  std::istringstream parts(place);
  std::getline(parts, List, '/');
  std::getline(parts, Row, '/');
  if (!std::getline(parts, Column)) {
    Column = "value";
  }
}

Catalogue::Catalogue(const std::string& folder, const std::vector<std::string>& changes)
    : _replacements(changes.begin(), changes.end()) {
  const std::string start = folder + "/NewPlayer.json";
  if (!std::filesystem::exists(start)) {
    throw std::runtime_error("there is no " + start + "; --content names its folder");
  }
  std::vector<std::string> files;
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    if (entry.path().extension() == ".txt") {
      files.push_back(entry.path());
    }
  }
  // A directory is listed in no fixed order. Sorting keeps the rows of a list that is spread over
  // several files in the same order each time, and with them the numbers that "#" gives.
  std::sort(files.begin(), files.end());
  // The names first, since any list may use them.
  for (const bool isForNames : {true, false}) {
    for (const std::string& file : files) {
      Read(file, isForNames);
    }
  }
  // A change that has met no cell is an error, so a misspelt list, row or column stops the start
  // instead of being passed over.
  for (const Replacement& change : _replacements) {
    if (!change.IsUsed) {
      throw Unknown("cell", change.List + "/" + change.Row + "/" + change.Column);
    }
  }
  constexpr bool HAS_REMARKS = true;
  try {
    _newPlayer = Json::parse(std::ifstream(start), nullptr, true, HAS_REMARKS).get<std::map<std::string, Json>>();
  } catch (const Json::exception& error) {
    throw std::runtime_error(start + ": " + error.what());
  }
  // If there is no such list, the brackets make an empty one and the check has nothing to refuse.
  CheckPlaces(_tables["places"].Rows);
}

void Catalogue::Read(const std::string& file, bool isForNames) {
  std::ifstream stream(file);
  Table* table = nullptr;
  std::map<std::string, int>* names = nullptr;
  std::vector<Column> columns;
  std::string title;
  int number = 0;
  for (std::string line; ReadLine(stream, line);) {
    // Skipped lines are counted too, so that the number in an error is the line in the file.
    ++number;
    if (line.find_first_not_of(' ') == line.npos || line[0] == '#') {
      continue;
    }
    try {
      if (line[0] == '[') {
        title = line.substr(1, line.find(']') - 1);
        const bool hasNames = title.starts_with("names of ");
        // At most one of the two pointers is set, and only in the pass that its section belongs
        // to. With both null, the lines up to the next title are passed over. A title that comes
        // again goes on filling the same table, but needs its own head line, since the columns are
        // cleared.
        names = hasNames && isForNames ? &_names[title.substr(std::strlen("names of "))] : nullptr;
        table = !hasNames && !isForNames ? &_tables[title] : nullptr;
        columns.clear();
      } else if (std::vector<std::string> cells = SplitCells(line); names != nullptr) {
        if (cells.size() < 2) {
          throw std::runtime_error("a name needs its number");
        }
        (*names)[cells[0]] = WholeNumber(cells[1]);
      } else if (table != nullptr && columns.empty()) {
        columns = std::vector<Column>(cells.begin(), cells.end());
        for (const Column& column : columns) {
          table->Kinds[column.Key] = column.Kind;
        }
      } else if (table != nullptr) {
        // Columns without a label take their value from the head line and have no cell.
        const auto wanted = std::ranges::count_if(columns, [](const Column& column) { return !column.Label.empty(); });
        if (std::ssize(cells) != wanted) {
          throw std::runtime_error((std::ssize(cells) < wanted ? "fewer" : "more") +
                                   std::string(" cells than columns"));
        }
        // Replaced before the conversion, so a changed cell is held to the same rules as one from
        // the file.
        Replace(title, columns, cells);
        AddRow(*table, columns, cells);
      }
    } catch (const std::exception& error) {
      throw std::runtime_error(file + ":" + std::to_string(number) + ": " + error.what());
    }
  }
}

void Catalogue::Replace(const std::string& list, const std::vector<Column>& columns, std::vector<std::string>& cells) {
  // A copy, because a change may overwrite the first cell while later changes still look for the
  // row by its old name. If several changes meet one cell, the last one stays.
  const std::string row = cells.at(0);
  for (Replacement& change : _replacements) {
    const auto column = std::ranges::find(columns, change.Column, &Column::Label);
    if (change.List == list && (change.Row == "*" || change.Row == row) && column != columns.end()) {
      // The cell's index counts only labelled columns before it. After "=n:#" and
      // "rule=rule/text", the column "value" is third but its cell is the second.
      cells.at(std::count_if(columns.begin(), column, [](const Column& one) { return !one.Label.empty(); })) =
          change.Cell;
      change.IsUsed = true;
    }
  }
}

void Catalogue::AddRow(Table& table, const std::vector<Column>& columns, const std::vector<std::string>& cells) {
  Json row = Json::object();
  std::map<std::string, std::string> notes;
  std::size_t next = 0;
  for (const Column& column : columns) {
    if (column.Label.empty()) {
      // "#" numbers the rows of the table from 1; any other constant has to be JSON, so a text
      // needs its quotes.
      row[column.Key] = column.Constant == "#" ? Json(table.Rows.size() + 1) : Json::parse(column.Constant);
      continue;
    }
    const std::string& cell = cells.at(next++);
    if (cell == "-") {
      // Such keys are those of a battle's messages, and their readers do without none.
      if (std::isdigit(static_cast<unsigned char>(column.Key[0]))) {
        throw std::runtime_error("\"" + column.Label + "\" must not be empty");
      }
      // An empty cell leaves out its key or note altogether, so readers find it missing and not
      // null.
      continue;
    }
    if (column.Key.empty()) {
      notes[column.Label] = cell;
    } else {
      row[column.Key] = ValueOf(cell, column.Kind);
    }
  }
  // Rows and notes grow together, even when a row has no notes: Note finds both by one index.
  table.Rows.push_back(std::move(row));
  table.Notes.push_back(std::move(notes));
}

// As texts, the way the client wants them.
Json Catalogue::ParseIds(const std::string& text) const {
  Json ids = Json::array();
  const std::map<std::string, int>& types = _names.at("weapon type");
  for (const std::string& part : SplitList(text)) {
    if (const auto type = types.find(part); type != types.end()) {
      // A type's name stands for the weapons of that type read so far, so the list of weapons has
      // to be read before a list that uses such a name.
      for (const Json& weapon : List("weapons")) {
        if (weapon["wt"] == type->second) {
          ids.push_back(weapon["w_id"].dump());
        }
      }
      continue;
    }
    static const std::string WHAT = "id or weapon type";
    // Both ends belong to a range: "3-5" gives "3", "4" and "5". Without a dash first and last are
    // the same.
    const std::size_t dash = part.find('-');
    const int first = WholeNumber(part.substr(0, dash), WHAT);
    const int last = dash == std::string::npos ? first : WholeNumber(part.substr(dash + 1), WHAT);
    for (int id = first; id <= last; ++id) {
      ids.push_back(std::to_string(id));
    }
  }
  return ids;
}

Json Catalogue::ValueOf(const std::string& cell, const std::string& kind) const {
  static const std::set<std::string> NUMBERS = {"", "byte", "short", "int", "float", "bool"};
  if (NUMBERS.contains(kind)) {
    // Parsing without exceptions lets a bad cell end in the error below, which names it. The kinds
    // in NUMBERS are treated alike here; Width hands the kind on to those who need it.
    Json number = Json::parse(cell, nullptr, false);
    if (!number.is_number()) {
      throw Unknown("number", cell);
    }
    return number;
  }
  if (kind == "text") {
    return cell;
  }
  if (kind == "json") {
    return Json::parse(cell);
  }
  if (kind == "price") {
    return ParsePrice(cell);
  }
  if (kind == "ids") {
    return ParseIds(cell);
  }
  if (kind == "numbers") {
    return Json::parse("[" + cell + "]");
  }
  if (kind == "flag") {
    return cell == "yes" || (cell == "no" ? false : throw Unknown("flag", cell));
  }
  // Any other kind is the title of a section of names, and the cell must be one of them. "modes"
  // uses the names of "mode", but takes several.
  const auto names = _names.find(kind == "modes" ? "mode" : kind);
  if (names == _names.end()) {
    throw Unknown("kind of column", kind);
  }
  const auto numberOf = [&](const std::string& name) {
    const auto found = names->second.find(name);
    return found != names->second.end() ? found->second : throw Unknown(kind, name);
  };
  if (kind != "modes") {
    return numberOf(cell);
  }
  int mask = 0;
  std::istringstream modes(cell);
  // Names are parted by "+" alone and looked up as they stand, so blanks around the sign would
  // make them unknown. Their masks are joined into one number.
  for (std::string mode; std::getline(modes, mode, '+');) {
    mask |= GameModeTypeUtils::ConvertToMask(static_cast<GameModeType>(numberOf(mode)));
  }
  return mask;
}

const Json& Catalogue::List(const std::string& name) const {
  const auto found = _tables.find(name);
  return found != _tables.end() ? found->second.Rows : throw Unknown("list", name);
}

const Json* Catalogue::Find(const std::string& list, const std::string& key, int value) const {
  for (const Json& row : List(list)) {
    // A row without the key counts as 0, so a search for 0 may find such a row. The first match
    // wins.
    if (row.value(key, 0) == value) {
      return &row;
    }
  }
  return nullptr;
}

const Json& Catalogue::Get(const std::string& list, const std::string& key, int value) const {
  const Json* row = Find(list, key, value);
  if (row == nullptr) {
    throw Unknown("item of " + list, std::to_string(value));
  }
  return *row;
}

const std::string& Catalogue::Width(const std::string& list, const std::string& key) const {
  return _tables.at(list).Kinds.at(key);
}

float Catalogue::Rule(const std::string& name) const {
  for (const Json& row : List("battle rules")) {
    if (row["rule"].get_ref<const std::string&>() == name) {
      return row["value"];
    }
  }
  throw Unknown("rule", name);
}

int Catalogue::Milliseconds(const std::string& rule) const {
  // Rounding keeps a float that lies just under a whole number from losing a millisecond.
  return static_cast<int>(std::lround(1000 * Rule(rule)));
}

const std::string& Catalogue::Note(const std::string& list, std::size_t row, const std::string& column) const {
  // Static, since a reference to it is given back. An empty text stands for a note that the row
  // doesn't have.
  static const std::string NONE;
  const std::map<std::string, std::string>& notes = _tables.at(list).Notes.at(row);
  const auto found = notes.find(column);
  return found == notes.end() ? NONE : found->second;
}

std::string Catalogue::Terms() const {
  std::map<std::string, std::string> russian;
  for (const Json& row : List("russian")) {
    russian[row["en"]] = row["ru"];
  }
  std::set<std::string> known;
  std::string lines;
  std::string untranslated;
  // Each row here names a list, the column whose notes are the English texts, and a pattern for
  // the term. Empty notes are passed over, and of equal terms the first one stays.
  for (const Json& wanted : List("terms")) {
    const std::string list = wanted["list"];
    for (std::size_t row = 0; row < List(list).size(); ++row) {
      const std::string& text = Note(list, row, wanted["column"]);
      const std::string term = Fill(wanted["term"], List(list)[row]);
      if (!text.empty() && known.insert(term).second) {
        // This test has to come before the next line, whose brackets add a missing text to the map
        // with an empty translation. That also keeps a text from being reported twice.
        untranslated += russian.contains(text) ? "" : "\n" + text;
        lines += (lines.empty() ? "" : ",\n") + Json(term).dump() + ": " + Json::array({text, russian[text]}).dump();
      }
    }
  }
  // Thrown only after the loops, so that one run names every missing translation.
  if (!untranslated.empty()) {
    throw std::runtime_error("Russian.txt needs a line for each of these:" + untranslated);
  }
  return R"({"languages": [{"code": "en", "name": "English"}, {"code": "ru", "name": "Russian"}],)"
         "\n\"terms\": {\n" +
         lines + "\n}}\n";
}

// Puts the row's values in place of "{key}", and their names in place of "{key/names}".
std::string Catalogue::Fill(const std::string& pattern, const Json& row) const {
  std::string text;
  std::size_t begin = 0;
  // With "w_id" at 12, "gun_{w_id}" becomes "gun_12". With a slash, the part after it says which
  // names to search for the value.
  for (std::size_t open = pattern.find('{'); open != std::string::npos; open = pattern.find('{', begin)) {
    const std::size_t close = pattern.find('}', open);
    const std::string key = pattern.substr(open + 1, close - open - 1);
    const std::size_t slash = key.find('/');
    const Json& value = row.at(key.substr(0, slash));
    text += pattern.substr(begin, open - begin);
    if (slash == std::string::npos) {
      // dump() would put quotes around a text, so texts are taken as they are.
      text += value.is_string() ? value.get<std::string>() : value.dump();
    } else {
      // Names are stored by name and not by number, so all are looked through. A number without a
      // name adds nothing.
      for (const auto& [name, number] : _names.at(key.substr(slash + 1))) {
        text += value == number ? name : "";
      }
    }
    begin = close + 1;
  }
  return text + pattern.substr(begin);
}

}  // namespace server
