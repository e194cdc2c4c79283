#pragma once

#include <stdexcept>
#include <string>

namespace server {

// What an object was last asked for in vain.
inline thread_local std::string MissingKey;

[[noreturn]] inline void RefuseMissing() {
  throw std::out_of_range("\"" + MissingKey + "\" is missing: is a cell of content/Server empty?");
}

}  // namespace server

// When a constant object lacks a key, the library ends the program. Here that ends one request. The engine uses the
// library as it is; without the version in its name, this copy has a namespace of its own.
#define JSON_ASSERT(condition) ((condition) ? void() : server::RefuseMissing())
#define NLOHMANN_JSON_NAMESPACE_NO_VERSION 1
#include <nlohmann/json.hpp>

namespace server {

// Members keep their order, as the client's records list them.
template <class... Parameters>
struct Members : nlohmann::ordered_map<Parameters...> {
  using Base = nlohmann::ordered_map<Parameters...>;
  using Base::Base;

  template <class Key>
  auto find(const Key& key) {
    const auto found = Base::find(key);
    if (found == Base::end()) {
      MissingKey = key;
    }
    return found;
  }
};

using Json = nlohmann::basic_json<Members>;

}  // namespace server
