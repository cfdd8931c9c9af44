#pragma once
// What the fuzzers share. Random bytes hardly ever leave a nested file readable, so these changes keep its form and spoil
// what it says. Each has the arguments and the result of LLVMFuzzerCustomMutator.
#include <cstdint>
#include <string_view>

#include "host/objects/DataAsset.h"

extern "C" size_t LLVMFuzzerMutate(uint8_t* data, size_t size, size_t room);

namespace fuzz {

size_t ChangeJson(uint8_t* data, size_t size, size_t room, unsigned seed);
size_t ChangeMessage(uint8_t* data, size_t size, size_t room, unsigned seed);
// Sets a few numbers where they stand.
size_t ChangeNumbers(uint8_t* data, size_t size, size_t room, unsigned seed);
// Puts the bytes in place of the data, where they fit. Gives its size.
size_t Replace(uint8_t* data, size_t size, size_t room, std::string_view bytes);

inline std::string_view Text(const uint8_t* data, size_t size) { return {reinterpret_cast<const char*>(data), size}; }

// The clock goes by hand, and an exception that the frame would only log is a finding.
void Begin();
// Reads a data asset as its bundle would; whatever it names is `named`. False where it is refused.
bool Read(host::DataAsset& asset, std::string_view file, host::Object* named);

}  // namespace fuzz
