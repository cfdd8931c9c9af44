/*
 * Reads and writes values of an object by name. A property offered with OFFER_PROPERTY goes first;
 * otherwise FieldAccess walks the component's Fields until the name matches. Set reads the present
 * value to learn its type, converts the new one to exactly that type and writes it by the same
 * route. Convert holds the rules for what may become what.
 */
#include "ui/widgets/tween/PropertyReference.h"

#include <map>

#include "engine/core/D.h"
#include "host/base/Numbers.h"
#include "host/base/Text.h"

namespace VkGUI {
namespace {

using Property = PropertyReference::Property;

// Made on first use, because offers arrive from static initialisers in other source files, perhaps
// before this file's own have run.
std::multimap<std::string, Property, std::less<>>& Properties() {
  static auto* properties = new std::multimap<std::string, Property, std::less<>>;
  return *properties;
}
// Classes may offer the same name, so the object's class decides. A null object fits none of those
// from OFFER_PROPERTY, as its dynamic_cast gives null.
const Property* FindProperty(host::Object* object, std::string_view name) {
  auto [begin, end] = Properties().equal_range(name);
  for (auto at = begin; at != end; ++at)
    if (at->second.fits(object)) return &at->second;
  return nullptr;
}

// Takes one field's value; where it holds one of that kind already, it writes that instead.
class FieldAccess : public host::FieldList {
 public:
  // The whole work is done here: Fields calls back into the overrides below, and value holds the
  // result afterwards. An object that is not a component has no fields to visit.
  FieldAccess(host::Object* object, std::string_view name, std::any written = {}) : value(std::move(written)), name_(name) {
    if (auto* component = dynamic_cast<host::Component*>(object)) component->Fields(*this);
  }
  std::any value;

 private:
  // The any decides the direction. Empty, it takes the field's value; holding exactly an As, it is
  // written to the field. A value of another type would be replaced rather than written, which is
  // why Set converts first.
  template <class As, class Field>
  void Visit(const char* name, Field& field) {
    if (!name || name != name_) return;
    if (auto* written = std::any_cast<As>(&value)) field = *written;
    else value = As(field);
  }
  void Bool(const char* name, bool& field) override { Visit<bool>(name, field); }
  void Whole(const char* name, int64_t& field, size_t bytes) override {
    // The size of the member picks the type that callers see: up to the size of an int it is an
    // int, above that an int64_t.
    bytes > sizeof(int) ? Visit<int64_t>(name, field) : Visit<int>(name, field);
  }
  void Double(const char* name, double& field) override { Visit<double>(name, field); }
  void Text(const char* name, std::string& field) override { Visit<std::string>(name, field); }
  void Thing(const char* name, host::Object*& field, const host::Type&) override { Visit<host::Object*>(name, field); }
  // Relies on Vec2 to Vec4 being laid out as that many floats in a row. Longer runs are passed
  // over.
  void Floats(const char* name, float* field, size_t count) override {
    if (count == 1) Visit<float>(name, *field);
    if (count == 2) Visit<host::Vec2>(name, *reinterpret_cast<host::Vec2*>(field));
    if (count == 3) Visit<host::Vec3>(name, *reinterpret_cast<host::Vec3*>(field));
    if (count == 4) Visit<host::Vec4>(name, *reinterpret_cast<host::Vec4*>(field));
  }
  // Nested objects and lists are not entered, so only names at the top level are found.
  bool Enter(const char*) override { return false; }
  bool EnterList(const char*, size_t&) override { return false; }
  void Leave() override {}

  std::string_view name_;
};

// Tries the kinds in turn and stops at the first exact match. The result tells whether one
// matched, whatever use returns.
template <class... Kinds, class Use>
bool WithValue(const std::any& value, Use use) {
  return ((value.type() == typeid(Kinds) && (use(std::any_cast<Kinds>(value)), true)) || ...);
}
// A bool is left out on purpose of the rules below: it becomes a text, but never a number.
bool IsNumber(const std::type_info& type) {
  return type == typeid(int) || type == typeid(int64_t) || type == typeid(float) || type == typeid(double);
}
// A literal put into a std::any stays a const char*, so both forms have to be known.
bool IsText(const std::type_info& type) { return type == typeid(std::string) || type == typeid(const char*); }

std::string TextOf(const std::any& value) {
  // The name of the type is the fallback for kinds that neither line below handles.
  std::string text = value.has_value() ? host::FullName(value.type()) : "null";
  WithValue<bool, int, int64_t, float, double, std::string, const char*>(value, [&](auto own) { text = host::ToText(own); });
  WithValue<host::Object*>(value, [&](host::Object* own) { text = own ? own->Name() : "null"; });
  return text;
}

}  // namespace

bool PropertyReference::Offer(std::string name, Property property) {
  auto first = Properties().lower_bound(name);  // code that is loaded later goes first
  Properties().emplace_hint(first, std::move(name), property);
  return true;
}

std::any PropertyReference::Read(host::Object* object, std::string_view name) {
  const Property* property = FindProperty(object, name);
  return property ? property->get(object) : FieldAccess(object, name).value;
}

bool PropertyReference::Set(std::any value) {
  // The reference outlives the temporary any, since a type_info lasts as long as the program. An
  // empty any reports void, which here means that the name is unknown.
  const std::type_info& type = GetPropertyType();
  if (type == typeid(void)) return false;
  if (!Convert(value, type)) {
    VlkGame::D::Error("Unable to convert {0} to {1}", host::FullName(value.type()), host::FullName(type));
    return false;
  }
  // The setter from OFFER_PROPERTY casts to the getter's exact type and would throw on another, so
  // this must come after Convert. For a field, constructing the FieldAccess is the write.
  if (const Property* property = FindProperty(target_, name_)) property->set(target_, value);
  else FieldAccess written(target_, name_, std::move(value));
  return true;
}

// Judges by the types alone. A text to a number is allowed here, though the other Convert can
// still fail on a text such as "wide".
bool PropertyReference::Convert(const std::type_info& from, const std::type_info& to) {
  return from == to || to == typeid(std::string) || (IsNumber(to) && (IsNumber(from) || IsText(from))) ||
         (from == typeid(host::Color) && to == typeid(host::Vec4));
}

// Where this returns false, the value is left as it was.
bool PropertyReference::Convert(std::any& value, const std::type_info& to) {
  if (value.type() == to) return true;
  if (!Convert(value.type(), to)) return false;
  if (!IsNumber(to)) {
    // Only two cases get this far: a text is wanted, or a Color is to become a Vec4. So the cast
    // to Color can't miss.
    value = to == typeid(std::string) ? std::any(TextOf(value)) : std::any(std::any_cast<host::Color>(value).Vector());
    return true;
  }
  bool whole = to == typeid(int) || to == typeid(int64_t);
  std::optional<double> number;
  // What is not one of these numbers must be a text, as the check above lets nothing else through.
  if (!WithValue<int, int64_t, float, double>(value, [&](auto own) { number = double(own); })) {
    if (whole) number = host::ParseNumber<int64_t>(TextOf(value));
    else number = host::ParseNumber<double>(TextOf(value));
  }
  if (!number) return false;
  // Under the default rounding mode halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4.
  if (to == typeid(int)) value = host::Truncate<int>(std::nearbyint(*number));
  else if (whole) value = host::Truncate<int64_t>(std::nearbyint(*number));
  else if (to == typeid(float)) value = float(*number);
  else value = *number;
  return true;
}

std::string PropertyReference::ToString() const {
  const host::Component* component = target_;
  return component ? host::ShortName(typeid(*component)) + "." + (name_.empty() ? "[property]" : name_) : "";
}

}  // namespace VkGUI
