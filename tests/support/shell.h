/*
 * Runs a shell command on given input bytes and returns what it prints, and writes bytes as
 * hexadecimal text.
 */
#pragma once

#include <stdio.h>

#include <unistd.h>

#include "support/temp_folder.h"

namespace engine {

// What a command writes, given these bytes to read.
inline std::string Shell(const std::string& command, std::string_view input) {
  // The pipe from popen is opened for reading, so the input reaches the command through a file.
  std::string name = "/tmp/game-test-input-XXXXXX";
  int file = mkstemp(name.data());
  if (write(file, input.data(), input.size()) != static_cast<ssize_t>(input.size())) throw FileError(name);
  close(file);
  std::string output;
  auto* pipe = popen((command + " <" + name).c_str(), "r");
  char buffer[4096];
  while (auto count = fread(buffer, 1, sizeof buffer, pipe)) output.append(buffer, count);
  // A non-zero exit status replaces whatever was printed.
  if (pclose(pipe) != 0) output = "failed: " + command;
  Files::Delete(name);
  return output;
}

inline std::string ToHex(std::string_view bytes) {
  std::string text;
  for (unsigned char byte : bytes) text += fmt::format("{:02x}", byte);
  return text;
}

}  // namespace engine
