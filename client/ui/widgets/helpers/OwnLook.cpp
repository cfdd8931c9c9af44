/*
 * Names the four kept looks to the field list, one entry each.
 */
#include "ui/widgets/helpers/OwnLook.h"

#include "host/draw/Material.h"

namespace VkGUI {

REGISTER(OwnLook);

void OwnLook::Fields(host::FieldList& f) {
  f("color", color);
  f("shadow", shadow);
  f("button", button);
  f("material", material);
}

}  // namespace VkGUI
