/*
 * Shows a chosen id at once and settles it by the server's answer. An agreement confirms the id
 * that was last put into an address; a refusal brings back the confirmed one, unless a newer
 * choice is still to be sent.
 */
#include "profile/ProfileChoice.h"

#include "engine/text/Format.h"

ProfileChoice::ProfileChoice(std::string (*address)(), const char* key, ChangeSender::TellGM tellGM)
    : _sender(
          [this, address, key] {
            // The choice may move on before the answer: if 5 is sent and 7 chosen, the agreement
            // confirms 5, not 7.
            _sent = _id;
            return Format("{0}&{1}={2}", address(), key, _sent);
          },
          tellGM) {
  _sender.OnAnswer.Add(this, &ProfileChoice::OnAnswer);
}

void ProfileChoice::Set(int id) {
  _id = id;
  _sender.Send();
}

void ProfileChoice::OnAnswer(bool isAgreed) {
  if (isAgreed) {
    _confirmed = _sent;
  } else if (!_sender.HasMore()) {  // else the next answer decides
    _id = _confirmed;
  }
}
