/*
 * Registers AssistTarget with the engine, so its fields are known there.
 */
#include "battle/weapons/aim/AssistTarget.h"

REGISTER(AssistTarget)
