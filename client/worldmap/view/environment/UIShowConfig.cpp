/*
 * Registers the component and lists its one stored field, the ambient.
 */
#include "worldmap/view/environment/UIShowConfig.h"

REGISTER(UIShowConfig);

void UIShowConfig::Fields(host::FieldList& f) { f("ambientProfile", ambientProfile); }
