#pragma once

class AjaxRequest;

// When an answer got lost, the web client asks again, and the server may refuse what it has done already. Then only a
// look at what the player has tells the truth.
class PlayerReload {
 public:
  // For a change that was refused, or not answered at all. Does nothing when the first attempt was refused.
  static void AfterRefusal(const AjaxRequest& request);
};
