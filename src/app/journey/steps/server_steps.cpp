#include "app/journey/step.h"
#include "engine/io/http.h"
#include "framework/data/config/config.h"

namespace Korvane {
namespace {

// The sandbox's server takes its troubles from anybody.
Task<> TroubleServer(Step step) {
  auto& what = step.Word(1);
  auto address = Config::Instance()->ConnectionInfoUrl;
  address.resize(address.rfind('/') + 1);
  auto trouble = what == "well" ? "{}" : fmt::format("{{\"{}\": \"{}\"}}", what, step.Word(2));
  auto reply = co_await SendHttp({.url = address + "trouble", .post = trouble});
  if (!reply.Good()) step.Fail(reply.error);
}

[[maybe_unused]] const bool serverSteps =
    AddSteps({{"server well", &TroubleServer}, {"server WHAT VALUE", &TroubleServer}});

}  // namespace
}  // namespace Korvane
