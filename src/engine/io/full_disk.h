#pragma once

namespace engine {

// For runs that try it: until it is false again no file can be written, as on a full disk.
void SetDiskFull(bool isFull);

}  // namespace engine
