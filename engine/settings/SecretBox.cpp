/*
 * Seals texts with authenticated encryption through OpenSSL, under a key read once at
 * construction. Sealing packs all that opening needs, except key and name, into one string;
 * opening takes it apart again and gives the text only if the tag matches.
 */
#include "engine/settings/SecretBox.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>

#include "engine/core/Error.h"
#include "engine/settings/SafeFile.h"

namespace engine {

namespace {

// AES-256-GCM; a sealed text is nonce, tag and cipher text.
constexpr std::size_t KEY_SIZE = 32;
// Sealing adds 12 + 16 = 28 bytes, so 5 bytes of text become 33.
constexpr std::size_t NONCE_SIZE = 12;
constexpr std::size_t TAG_SIZE = 16;

using Context = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

Context NewContext() {
  return {EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free};
}

unsigned char* Bytes(std::string& text) {
  return reinterpret_cast<unsigned char*>(text.data());
}
const unsigned char* Bytes(std::string_view text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}

std::string RandomBytes(std::size_t size) {
  std::string bytes(size, '\0');
  if (RAND_bytes(Bytes(bytes), static_cast<int>(size)) != 1) {
    throw InvalidOperation("No random numbers for a key");
  }
  return bytes;
}

}  // namespace

// The key is read through the member, since the parameter has been moved from by then. This relies
// on _keyFile being declared before _key.
SecretBox::SecretBox(std::string keyFile) : _keyFile(std::move(keyFile)), _key(ReadWholeFile(_keyFile)) {}

std::string SecretBox::Seal(std::string_view text, std::string_view name) {
  // A missing key file reads as "", so its size is wrong too and a key is made. It is stored
  // before anything is sealed with it.
  if (_key.size() != KEY_SIZE) {
    _key = RandomBytes(KEY_SIZE);
    ReplaceFile(_keyFile, _key);
  }
  // Fresh for each text: GCM loses its protection when a nonce repeats under one key.
  const std::string nonce = RandomBytes(NONCE_SIZE);
  std::string tag(TAG_SIZE, '\0');
  std::string cipher(text.size(), '\0');
  const Context context = NewContext();
  int length = 0;
  // The update without an output buffer feeds in the name, which the tag covers but the result
  // doesn't contain. Open must be given the same name. The tag can be fetched only after the final
  // step.
  if (EVP_EncryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, Bytes(_key), Bytes(nonce)) != 1 ||
      EVP_EncryptUpdate(context.get(), nullptr, &length, Bytes(name), static_cast<int>(name.size())) != 1 ||
      EVP_EncryptUpdate(context.get(), Bytes(cipher), &length, Bytes(text), static_cast<int>(text.size())) != 1 ||
      EVP_EncryptFinal_ex(context.get(), Bytes(cipher) + length, &length) != 1 ||
      EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, TAG_SIZE, tag.data()) != 1) {
    throw InvalidOperation("A text can't be encrypted");
  }
  return nonce + tag + cipher;
}

std::optional<std::string> SecretBox::Open(std::string_view sealed, std::string_view name) const {
  // Exactly 28 bytes pass, being a sealed empty text. Open never makes a key, since a new one
  // couldn't fit what is already sealed.
  if (_key.size() != KEY_SIZE || sealed.size() < NONCE_SIZE + TAG_SIZE) {
    return std::nullopt;
  }
  std::string tag(sealed.substr(NONCE_SIZE, TAG_SIZE));
  const std::string_view cipher = sealed.substr(NONCE_SIZE + TAG_SIZE);
  std::string text(cipher.size(), '\0');
  const Context context = NewContext();
  int length = 0;
  // The nonce lies at the front, so the start of the sealed text serves as its pointer. The tag
  // must be set before the final step, which compares it; until that succeeds the decrypted bytes
  // are unproven and must not be handed out.
  if (EVP_DecryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, Bytes(_key), Bytes(sealed)) != 1 ||
      EVP_DecryptUpdate(context.get(), nullptr, &length, Bytes(name), static_cast<int>(name.size())) != 1 ||
      EVP_DecryptUpdate(context.get(), Bytes(text), &length, Bytes(cipher), static_cast<int>(cipher.size())) != 1 ||
      EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, TAG_SIZE, tag.data()) != 1 ||
      EVP_DecryptFinal_ex(context.get(), Bytes(text) + length, &length) != 1) {
    return std::nullopt;
  }
  return text;
}

}  // namespace engine
