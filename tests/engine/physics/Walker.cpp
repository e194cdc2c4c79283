#include "tests/engine/physics/Walker.h"

namespace test {

REGISTER(ContactList)

}  // namespace test
