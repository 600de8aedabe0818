#pragma once

#include "api/common/reward_intake.h"

namespace Api {

// A hero or a piece of equipment, and those of its kind that it consumes to reach its next grade.
template <class Model>
struct CombineData {
  Shared<Model> Base;
  std::vector<Shared<Model>> Materials;

  std::vector<uint64_t> MaterialUids() const {
    std::vector<uint64_t> uids;
    for (auto& material : Materials) uids.push_back(static_cast<uint64_t>(material->Uid));
    return uids;
  }
};

// The bases that have evolved, as the caller's own models, and what else was handed back.
template <class Model>
struct CombineResult {
  std::vector<Shared<Model>> Evolved;
  RewardList Refund;
};

// Null, with an error, for one that wasn't asked for.
template <class Model>
Shared<Model> FindBase(const std::vector<CombineData<Model>>& combineDatas, int64_t uid) {
  for (auto& combine : combineDatas) {
    if (combine.Base->Uid == uid) return combine.Base;
  }
  LogError("{} evolved unasked", uid);
  return nullptr;
}

}  // namespace Api
