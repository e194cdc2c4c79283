#include "tests/support/Walker.h"

namespace test {

REGISTER(ContactList)

}  // namespace test
