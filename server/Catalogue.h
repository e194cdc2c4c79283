#pragma once

#include <map>
#include <string>
#include <vector>

#include "server/Json.h"

namespace server {

// What the servers have on offer, read from the tables in content/Server. Its README tells how they are written.
class Catalogue {
 public:
  // Each change replaces a cell: "modes/team/limit=80" names the list, the row by its first cell or "*" for all, and
  // the column, which is "value" when it is left out. Throws std::runtime_error that names the file and the line.
  explicit Catalogue(const std::string& folder, const std::vector<std::string>& changes = {});

  // A list as the client gets it; throws for an unknown one.
  const Json& List(const std::string& name) const;
  // The item whose key has this value; null when there is none.
  const Json* Find(const std::string& list, const std::string& key, int value) const;
  // The same, but throws when there is none.
  const Json& Get(const std::string& list, const std::string& key, int value) const;
  // "byte", "short", "int", "float" or "bool": what the numbers of a column are in a realtime message.
  const std::string& Width(const std::string& list, const std::string& key) const;
  // One of the battle rules, by its name; one that is a time, in milliseconds.
  float Rule(const std::string& name) const;
  int Milliseconds(const std::string& rule) const;
  // One of the settings that the client is told.
  std::string Setting(int id) const { return Get("settings", "i", id).at("v"); }
  // What only the server and its readers know of an item, such as its English name.
  const std::string& Note(const std::string& list, std::size_t row, const std::string& column) const;
  // The texts of the goods, as a localisation table of the client. Throws when one has no Russian.
  std::string Terms() const;
  // What a player begins with.
  const std::map<std::string, Json>& NewPlayer() const { return _newPlayer; }

 private:
  struct Table {
    Json Rows = Json::array();
    std::vector<std::map<std::string, std::string>> Notes;
    std::map<std::string, std::string> Kinds;  // by key
  };
  struct Column;
  struct Replacement {
    explicit Replacement(const std::string& change);
    std::string List;
    std::string Row;
    std::string Column;
    std::string Cell;
    bool IsUsed = false;
  };

  void Read(const std::string& file, bool isForNames);
  void Replace(const std::string& list, const std::vector<Column>& columns, std::vector<std::string>& cells);
  void AddRow(Table& table, const std::vector<Column>& columns, const std::vector<std::string>& cells);
  std::string Fill(const std::string& pattern, const Json& row) const;
  Json ParseIds(const std::string& text) const;
  Json ValueOf(const std::string& cell, const std::string& kind) const;

  std::vector<Replacement> _replacements;
  std::map<std::string, Table> _tables;
  std::map<std::string, std::map<std::string, int>> _names;
  std::map<std::string, Json> _newPlayer;
};

// "500 credits", "40 gold a week": the amounts of a price by currency and duration.
Json ParsePrice(const std::string& text);

}  // namespace server
