#pragma once
#include <string_view>

namespace host {
class Object;
}

// The log of the publisher's pages and dialogs.
struct BrevonLog {
  static bool isOutLog;
  static void Log(std::string_view message, const host::Object* context = nullptr);
};
