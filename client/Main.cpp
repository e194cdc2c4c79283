/*
 * Hands the arguments on; what RunProgram returns becomes the exit code.
 */
#include "client/Program.h"

int main(int count, char** texts) {
  return client::RunProgram(count, texts);
}
