/*
 * Renders a chat message as one line, marking its text as truncated only when the cut at 15
 * dropped something.
 */
#include "social/clans/ClanRecords.h"

#include "engine/text/Format.h"
#include "engine/text/Unicode.h"

std::string ClansLogic::ClanChatMessage::ToText() const {
  const std::string beginning = engine::Cut16(MessageText, 15);
  return Format("[ClanChatMessage] SenderID={0}, SenderName={1}, MessageTime={2}, MessageText={3}{4}", SenderID,
                SenderName, MessageTime, beginning, beginning == MessageText ? "" : "...<truncated>");
}
