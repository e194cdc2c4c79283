/*
 * Sends a wanted name to the web server and applies the answer to the player. The request carries
 * the trimmed name and whether it is paid, so that the answer is matched with what was asked and
 * not with later input. State, error and name are stored before the event is raised, so its
 * handlers can read them from the manager.
 */
#include "profile/ChangeNameManager.h"

#include "data/config/Configuration.h"
#include "economy/Purchase.h"
#include "engine/core/Log.h"
#include "engine/json/Node.h"
#include "engine/text/Texts.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"
#include "profile/LocalUser.h"
#include "profile/PlayerReload.h"

namespace {

// Travels with the request as its tag; the answer is handled from this alone.
struct Change {
  std::string Name;
  bool IsPaid = false;
};

// Null for what isn't JSON.
engine::JsonNode ParseAnswer(const std::string& text) {
  try {
    return engine::JsonNode::Parse(text);
  } catch (const engine::ParseError& error) {
    engine::Log::Warning("[ChangeNameManager] " + error.Message());
    return {};
  }
}

}  // namespace

void ChangeNameManager::ChangeName(const std::string& newName, bool isPaid) {
  const std::string name = engine::Trim(newName);
  if (name.empty()) {
    return;
  }
  ChangeNameManager& manager = Instance();
  manager._currentNameState = NameState::Checking;
  const AjaxRequestPtr request = Ajax::GetRequest(
      isPaid ? WebUrls::CHANGE_NAME_PAYED_URL() : WebUrls::CHANGE_NAME_URL(), Change{name, isPaid}, {{"name", name}});
  request->OnComplete.Add(&manager, &ChangeNameManager::OnAnswer);
  request->OnFail.Add(&manager, "fail", [](const std::string&, AjaxRequest& failed) { Purchase::OnNoAnswer(failed); });
  // Held weakly: once the request is gone, IsChanging turns false by itself.
  manager._pending = Ajax::Request(request);
}

void ChangeNameManager::OnAnswer(const std::string& result, AjaxRequest& request) {
  const engine::JsonNode answer = ParseAnswer(result);
  const Change& change = request.Tag<Change>();
  // Text that isn't JSON gives an empty node, which holds no bool, so the name counts as not
  // valid.
  const bool isValid = answer["result"].IsBool() && answer["result"].ToBool();
  std::vector<std::string> proposals;
  for (const engine::JsonNode& name : answer["names"].Items()) {
    if (name.IsText()) {
      proposals.push_back(Ajax::DecodeUtf(name.ToText()));
    }
  }
  if (answer["gmreq"].IsText()) {
    ConnectionManager::GMNetworkManager().SetUserName(answer["gmreq"].ToText());
  }
  const engine::JsonNode error = answer["err"][0];
  // Only the first error counts: [7, 9] gives code 7, and a missing or non-numeric one gives NONE.
  _currentLastError = error.IsNumber() ? static_cast<ErrorInfo::CODE>(error.ToInt()) : ErrorInfo::CODE::NONE;
  _currentNameState = isValid ? NameState::Valid : NameState::NotValid;
  _currentCheckingName = change.Name;

  // A free change is reported before the name is set, with the proposals; a paid one below, after
  // price and name are settled, without them.
  if (!change.IsPaid) {
    OnCheckCallback(_currentNameState, change.Name, proposals);
  }
  if (isValid) {
    if (const auto& price = Configuration::CHANGE_NAME_COST(); change.IsPaid && price) {
      LocalUser::SubShopCost(*price);
    }
    LocalUser::SetName(change.Name);
  }
  if (change.IsPaid) {
    OnCheckCallback(_currentNameState, change.Name, {});
  }
  if (!isValid) {
    PlayerReload::IfRepeated(request);
  }
}
