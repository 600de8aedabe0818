/*
 * Manages the record through which handles learn that their object is gone. Die takes effect once,
 * so the destructor may repeat it.
 */
#include "engine/core/living.h"

#include "engine/core/subscription.h"

namespace engine {
namespace {
int count = 0;
}

void detail::ThrowMissing(std::string_view type) { throw MissingObject(fmt::format("no {} here", type)); }

Living::Living() : _life(new detail::Life{.object = this}) { ++count; }

Living::~Living() {
  --count;
  Die();
  _life->object = nullptr;
  // Otherwise the last Ptr deletes the record, once it sees the null object.
  if (_life->handles == 0) delete _life;
}

int Living::Count() { return count; }

Subscriptions& Living::Ties() {
  if (!_ties) _ties = std::make_unique<Subscriptions>();
  return *_ties;
}

void Living::Die() {
  if (!_life->alive) return;
  _life->alive = false;
  if (auto ties = std::move(_ties)) ties->Close();
}

}  // namespace engine
