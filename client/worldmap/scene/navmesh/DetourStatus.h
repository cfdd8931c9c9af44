/*
 * Wraps the navigation library's status word, with its outcome in the top bits and details in the
 * low 24, and converts to and from a plain number.
 */
#pragma once
#include <cstdint>

namespace Velkin::BigSceneFx {

// What the navigation library answers.
struct DetourStatus {
  // A path that falls short is 0x40000040: success together with the partial bit.
  static constexpr uint32_t DT_FAILURE = 1u << 31, DT_SUCCESS = 1u << 30, DT_IN_PROGRESS = 1u << 29,
                            DT_STATUS_DETAIL_MASK = 0xffffff;
  static constexpr uint32_t DT_WRONG_MAGIC = 1, DT_WRONG_VERSION = 2, DT_OUT_OF_MEMORY = 4, DT_INVALID_PARAM = 8,
                            DT_BUFFER_TOO_SMALL = 16, DT_OUT_OF_NODES = 32, DT_PARTIAL_RESULT = 64, DT_ALREADY_OCCUPIED = 128,
                            DT_DATA_NOT_LOADED = 512;
  // Only declared here, because the type is incomplete until its closing brace; the definitions
  // follow it.
  static const DetourStatus Success, Fail, FailWithDataNotLoaded;

  // Implicit, so that a number returned by a Detour call becomes a status by itself.
  constexpr DetourStatus(uint32_t value = 0) : Value(value) {}
  constexpr operator uint32_t() const { return Value; }

  bool dtStatusSucceed() const { return Value & DT_SUCCESS; }
  bool dtStatusFailed() const { return Value & DT_FAILURE; }
  bool dtStatusInProgress() const { return Value & DT_IN_PROGRESS; }
  bool dtStatusPartialResult() const { return Value & DT_PARTIAL_RESULT; }
  bool dtStatusOutOfNodes() const { return Value & DT_OUT_OF_NODES; }
  // Of this one's own value.
  bool dtStatusDetail(DetourStatus, uint32_t detail) const { return Value & detail; }

  uint32_t Value;
};

inline constexpr DetourStatus DetourStatus::Success{DT_SUCCESS}, DetourStatus::Fail{DT_FAILURE},
    DetourStatus::FailWithDataNotLoaded{DT_FAILURE | DT_DATA_NOT_LOADED};

}  // namespace Velkin::BigSceneFx
