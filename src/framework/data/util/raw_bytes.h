#pragma once

#include <string>
#include <string_view>

namespace Tarsel {

// The bytes of a text, as C libraries take them.
inline unsigned char* Raw(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
inline const unsigned char* Raw(std::string_view text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}

}  // namespace Tarsel
