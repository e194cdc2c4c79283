#pragma once

#include <exception>
#include <string>
#include <vector>

namespace engine {

// Base of every exception that the engine and the game throw.
class Error : public std::exception {
 public:
  explicit Error(std::string message);
  ~Error() override;

  // The short name of the class, as logs and reports show it.
  virtual const char* TypeName() const { return "Error"; }
  const std::string& Message() const { return _message; }
  // Where it was thrown. The addresses are resolved only here, since most errors are never shown.
  std::string StackTrace() const;
  const char* what() const noexcept override { return _message.c_str(); }

 private:
  std::string _message;
  std::vector<void*> _stack;
};

#define ENGINE_ERROR(Name)                  \
  class Name : public Error {               \
   public:                                  \
    using Error::Error;                     \
    const char* TypeName() const override { \
      return #Name;                         \
    }                                       \
  }

ENGINE_ERROR(NullReference);
ENGINE_ERROR(BadCast);
ENGINE_ERROR(KeyMissing);
ENGINE_ERROR(OutOfRange);
ENGINE_ERROR(Overflow);
ENGINE_ERROR(FormatError);
ENGINE_ERROR(ParseError);
ENGINE_ERROR(InvalidOperation);

// The stack of the caller, a line for each function, newest first.
std::string CurrentStack();

}  // namespace engine
