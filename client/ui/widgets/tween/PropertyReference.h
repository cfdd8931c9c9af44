#pragma once
// A value of an object, known by its name: a property that is offered beside the class, else a field that the class
// names in Fields.
//
//   OFFER_PROPERTY(Slider, Value);         Value() reads it, Value(x) writes it
//
// Fields come as bool, int, int64_t, float, double, std::string, Vec2 to Vec4 (colours too) or host::Object*.
#include <any>
#include <string>

#include "host/objects/Component.h"

namespace VkGUI {

class PropertyReference {
 public:
  PropertyReference() = default;
  PropertyReference(host::Component* target, std::string_view name) { Set(target, name); }

  host::Component* target() const { return target_; }
  void target(host::Component* target) { target_ = target; }
  const std::string& name() const { return name_; }
  void name(std::string_view name) { name_ = name; }
  void Set(host::Component* target, std::string_view name) {
    target_ = target;
    name_ = name;
  }
  void Clear() { *this = {}; }
  bool isValid() const { return target_ && !name_.empty(); }
  bool isEnabled() const { return target_ && target_->Enabled(); }
  bool operator==(const PropertyReference&) const = default;
  std::string ToString() const;  // "Class.name"

  std::any Get() const { return Read(target_, name_); }  // empty where there is no such thing
  const std::type_info& GetPropertyType() const { return Get().type(); }
  // False where there is no such thing; also, with an error in the log, for a value that can't be made to fit.
  bool Set(std::any value);

  // Anything becomes a text, a text a number, and whole and broken numbers each other.
  static bool Convert(const std::type_info& from, const std::type_info& to);
  static bool Convert(std::any& value, const std::type_info& to);

  void Fields(host::FieldList& f) {
    f("target", target_);
    f("name", name_);
  }

  static std::any Read(host::Object* object, std::string_view name);
  struct Property {
    bool (*fits)(host::Object*);
    std::any (*get)(host::Object*);
    void (*set)(host::Object*, const std::any&);
  };
  static bool Offer(std::string name, Property property);

 private:
  Ref<host::Component> target_;
  std::string name_;
};

}  // namespace VkGUI

// At namespace scope in a .cpp.
#define OFFER_PROPERTY(Class, Name)                                                                          \
  [[maybe_unused]] static const bool REGISTER_JOIN(offered_, __COUNTER__) = VkGUI::PropertyReference::Offer( \
      #Name, {[](host::Object* object) { return dynamic_cast<Class*>(object) != nullptr; },                  \
              [](host::Object* object) -> std::any { return static_cast<Class*>(object)->Name(); },          \
              [](host::Object* object, const std::any& value) {                                              \
                auto* own = static_cast<Class*>(object);                                                     \
                own->Name(std::any_cast<std::decay_t<decltype(own->Name())>>(value));                        \
              }})
