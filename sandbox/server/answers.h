#pragma once

#include "api/common/endpoint.h"
#include "engine/reflect/json.h"
#include "player.h"

namespace Sandbox {

// What the server does at each call:
//
//   void LockHero(Player& player, const Api::Hero::Lock::Request& request, Api::Hero::Lock::Response&) {
//     auto& hero = player.Hero(request.TargetIdx);
//     hero.IsLock = !hero.IsLock;
//   }
//   …
//   answers.Add(&LockHero);
//
// A call without such a function gets an empty good reply if it is added by its request alone.
class Answers {
 public:
  template <class Request>
  void Add(void (*answer)(Player&, const Request&, typename Request::Response&)) {
    _answers[Request::ApiName] = [answer](Player& player, std::string_view body) {
      auto request = FromJson<Request>(body);
      typename Request::Response response;
      if (answer) answer(player, request, response);
      return ToJson(response);
    };
  }
  template <class Request>
  void Add() {
    Add<Request>(nullptr);
  }

  bool Has(const std::string& apiName) const { return _answers.contains(apiName); }
  // The reply's text. Throws Refusal, and FormatError for a body that is none.
  std::string Answer(const std::string& apiName, Player& player, std::string_view body) const {
    return _answers.at(apiName)(player, body);
  }

 private:
  std::map<std::string, std::function<std::string(Player&, std::string_view)>> _answers;
};

void AddAccountAnswers(Answers& answers);
void AddBattleAnswers(Answers& answers);
void AddWorldAnswers(Answers& answers);
void AddHeroAnswers(Answers& answers);
void AddEquipmentAnswers(Answers& answers);
void AddItemAnswers(Answers& answers);
void AddMissionAnswers(Answers& answers);
void AddShopAnswers(Answers& answers);
void AddSummonAnswers(Answers& answers);
void AddMiniGameAnswers(Answers& answers);

}  // namespace Sandbox
