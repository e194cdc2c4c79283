#pragma once

namespace client {

// The whole client, from its command line to its exit code.
int RunProgram(int count, char** texts);

}  // namespace client
