#pragma once
#include <string>

namespace Velkin::Utils {

// What the act editor calls a step class or a choice. Two are equal by their names alone.
class DisplayNameAttribute {
 public:
  static const DisplayNameAttribute Default;

  explicit DisplayNameAttribute(std::string displayName = {}, std::string tips = {})
      : tips(std::move(tips)), _displayName(std::move(displayName)) {}
  virtual ~DisplayNameAttribute() = default;

  virtual const std::string& DisplayName() const { return _displayName; }
  const std::string& DisplayNameValue() const { return _displayName; }
  bool Equals(const DisplayNameAttribute* other) const { return other && other->DisplayName() == DisplayName(); }
  size_t GetHashCode() const { return std::hash<std::string>()(DisplayName()); }
  bool IsDefaultAttribute() const { return Equals(&Default); }

  std::string tips;

 private:
  std::string _displayName;
};

inline const DisplayNameAttribute DisplayNameAttribute::Default{};

}  // namespace Velkin::Utils
