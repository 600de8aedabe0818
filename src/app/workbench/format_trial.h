#pragma once

#include "engine/draw/particle_system.h"
#include "engine/reflect/msgpack.h"
#include "framework/framework.h"

namespace Korvane {

// Records to try the formats with. The first is an array in MessagePack, the others are maps.
struct TestQuill2 {
  FIELDS((std::string, test), (int, test2))
};
struct TestQuillChild {
  FIELDS((std::string, MyString))
};
struct TestQuill {
  FIELDS((int, MyInt), (std::shared_ptr<TestQuillChild>, MyClass), (std::string, MyString))
};
struct testmsg {
  FIELDS((std::vector<float>, test_list))
};

// A record as a MessagePack map by its members' names. Unknown names are skipped.
template <class T>
std::string ToMessagePackMap(const T& record) {
  return WriteMessagePack(ToValue(record));
}
template <class T>
T FromMessagePackMap(std::string_view bytes) {
  return FromValue<T>(ParseMessagePack(bytes));
}

// For developers: tries the cipher and the formats on this device, and logs what it reads. Q stops its
// effect, R plays it.
class testquill : public Component {
  COMPONENT(testquill, Component)
  SETTINGS((Ptr<ParticleSystem>, effect), (std::string, testKey, "AAECAwQFBgcICQoLDA0ODw=="))
 public:
  // Of the built-in texts "ResourceList" and "testquill".
  static void LogResourceList();
  static void LogTestRecord();

 protected:
  void OnStarted() override;
  void OnFrame() override;
};

}  // namespace Korvane
