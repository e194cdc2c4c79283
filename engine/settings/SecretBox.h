#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Encrypts texts with a key that lies in a file of its own, readable by its owner only.
class SecretBox {
 public:
  explicit SecretBox(std::string keyFile);

  // The name is bound to the text, so that two sealed ones can't be exchanged. Makes the key at first use.
  std::string Seal(std::string_view text, std::string_view name);
  // None when it was changed or sealed with another key.
  std::optional<std::string> Open(std::string_view sealed, std::string_view name) const;

 private:
  std::string _keyFile;
  std::string _key;
};

}  // namespace engine
