/*
 * Writes a note to the log and sends it, with the time in front, to the web server's debug
 * address.
 */
#include "platform/analytics/BattleConnectionAnalytics.h"

#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"

void BattleConnectionAnalytics::SendDataToServer(const std::string& data) {
  engine::Log::Error(Format("[SendDataToServer] data={0}", data));
  // Nothing is done with an answer here.
  Ajax::Request(Ajax::GetRequest(WebUrls::DBG_BATTLE_URL(), {{"msg", Format("{0} {1}", engine::Time::RealNow(), data)},
                                                             {"v", engine::App::Version()}}));
}
