#pragma once
// The phone's Java side: static methods of classes, by name, and interfaces that Java calls back.
#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace host {

// Ours in the place of a Java interface.
class JavaProxy {
 public:
  virtual ~JavaProxy() = default;
  virtual std::string_view Interface() const = 0;
  // On a thread of Java's.
  virtual void Call(const std::string& method, const std::vector<std::string>& args) = 0;
};

// One of Java's own, as its toString tells it.
struct JavaObject {
  std::string text;
};

using JavaArg = std::variant<std::string, int32_t, std::shared_ptr<JavaProxy>, JavaObject>;
using JavaArgs = std::vector<JavaArg>;

struct JavaException : std::runtime_error {
  using runtime_error::runtime_error;
};

class Java {
 public:
  // The engine's own class; its field "currentActivity" holds what the game runs in.
  static constexpr const char* kPlayer = "host.Player";

  static bool HasClass(const std::string& className);
  // What the method returns as text; empty for nothing. Throws JavaException where class or method are missing, and
  // when the method does.
  static std::string Call(const std::string& className, const std::string& method, const JavaArgs& args = {});
  // The same of an object's method that returns an object.
  static JavaObject Call(const JavaObject& object, const std::string& method);
  // The object that a static field holds, as its toString tells it; empty for none.
  static std::string Object(const std::string& className, const std::string& field);
};

}  // namespace host
