#pragma once

namespace engine {

// Memory that is written for the first time has to be fetched from the system page by page, which can double
// the cost of a frame that opens a popup or builds a room. From this call on the heap grows in large steps,
// and another thread fetches their pages before they are needed.
void KeepSpareMemory();

}  // namespace engine
