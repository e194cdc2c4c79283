// Any two headers of the engine can be used in one file: this one compiles only while no name stands twice. The build
// writes the list.
#include "AllEngineHeaders.h"
