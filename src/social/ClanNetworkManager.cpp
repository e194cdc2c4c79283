/*
 * Registers the component whose events tell of changes in the clan.
 */
#include "social/ClanNetworkManager.h"

REGISTER(ClanNetworkManager)
