#pragma once

#include <set>
#include <string>

namespace Tarsel {

// The calls that got no reply, or none of use, and haven't been answered since. The server may have acted on
// them, so while there are any the client's account may be out of date. A call is known by its address and its
// body.
class LostReplies {
 public:
  static void Add(std::string call) {
    _calls.insert(std::move(call));
    LoseLine();
  }
  // Of a call that never left the device, too.
  static void LoseLine() { _hasLineHeldSince = false; }
  // Of any call that is answered.
  static void Remove(const std::string& call) {
    _calls.erase(call);
    HoldLine();
    ++_answered;
  }
  static bool Any() { return !_calls.empty(); }
  // Of any other sign of life from the server.
  static void HoldLine() { _hasLineHeldSince = true; }
  // Whether the server has answered anything after the last loss.
  static bool HasLineHeldSince() { return _hasLineHeldSince; }
  // So many calls, as yet. What the client holds of the account changes with one.
  static int Answered() { return _answered; }
  // A login reads the whole account anew.
  static void Clear() { _calls.clear(); }

 private:
  inline static std::set<std::string> _calls;
  inline static bool _hasLineHeldSince = true;
  inline static int _answered = 0;
};

}  // namespace Tarsel
