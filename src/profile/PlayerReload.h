#pragma once

class AjaxRequest;

// When an answer got lost, the web client asks again, and the server may have done twice what the player wanted once.
// Then only a look at what the player has now tells the truth.
class PlayerReload {
 public:
  // For who has dealt with the last answer to a change. Does nothing when the first attempt was answered.
  static void AfterLostAnswer(const AjaxRequest& request);
};
