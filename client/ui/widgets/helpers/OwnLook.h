#pragma once
#include <optional>

#include "host/canvas/Selectable.h"
#include "host/objects/GameObject.h"

namespace host {
class Material;
}

namespace VkGUI {

// What its object looked like before a control greyed it. The next control of that node finds it here, and so do those of its
// clones: to them the grey isn't the template's.
class OwnLook : public host::Component {
  DESCRIBE(OwnLook, host::Component)

 public:
  // Each only while that is grey.
  std::optional<host::Color> color, shadow;
  std::optional<host::ColorBlock> button;
  std::optional<Ref<host::Material>> material;

  // The own look of one of the object's components, which now looks like that.
  template <class T>
  static T Of(const host::Component& component, std::optional<T> OwnLook::* part, const T& now) {
    const auto* look = component.GetComponent<OwnLook>();
    return look ? (look->*part).value_or(now) : now;
  }
  // For whoever changes how it looks.
  template <class T>
  static void Keep(const host::Component& component, std::optional<T> OwnLook::* part, const T& own, bool greys) {
    auto* look = greys ? component.gameObject()->GetOrAddComponent<OwnLook>() : component.GetComponent<OwnLook>();
    if (look) look->*part = greys ? std::optional(own) : std::nullopt;
  }

  void Fields(host::FieldList& f) override;
};

}  // namespace VkGUI
