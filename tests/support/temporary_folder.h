#pragma once
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

// Makes an empty folder that no other test has. The caller removes it.
inline std::string NewTemporaryFolder() {
  std::string name = std::filesystem::temp_directory_path() / "funfair-test-XXXXXX";
  if (!mkdtemp(name.data())) throw std::runtime_error("no temporary folder");
  return name;
}
