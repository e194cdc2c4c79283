#pragma once

#include <string>
#include <vector>

#include "server/Json.h"

namespace server {

// What the servers have on offer, read from the tables in content/Server. Its README tells how they are written.
class Catalogue {
 public:
  // Throws std::runtime_error that names the file and the line.
  explicit Catalogue(const std::string& folder);

  // A list as the client gets it; throws for an unknown one.
  const Json& List(const std::string& name) const;
  // The item whose key has this value; null when there is none.
  const Json* Find(const std::string& list, const std::string& key, int value) const;
  // What only the server and its readers know of an item, such as its English name.
  const std::string& Note(const std::string& list, std::size_t row, const std::string& column) const;
  // The English texts of the goods, as a localisation table of the client.
  std::string Terms() const;
  // What a player begins with.
  const std::map<std::string, Json>& NewPlayer() const { return _newPlayer; }

 private:
  struct Table {
    Json Rows = Json::array();
    std::vector<std::map<std::string, std::string>> Notes;
  };
  struct Column;

  void Read(const std::string& file, bool isForNames);
  void AddRow(Table& table, const std::vector<Column>& columns, const std::vector<std::string>& cells);
  std::string Fill(const std::string& pattern, const Json& row) const;
  Json ParseIds(const std::string& text) const;
  Json ValueOf(const std::string& cell, const std::string& kind) const;

  std::map<std::string, Table> _tables;
  std::map<std::string, std::map<std::string, int>> _names;
  std::map<std::string, Json> _newPlayer;
};

// "500 credits", "40 gold a week": the amounts of a price by currency and duration.
Json ParsePrice(const std::string& text);

}  // namespace server
