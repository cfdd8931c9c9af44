/*
 * Switches a shader keyword off globally, not for one material.
 */
#include "render/ZarnLightmapHelper.h"

#include "host/draw/Shader.h"

void ZarnLightmapHelper::OFF() { host::Shader::GlobalKeywords().DisableKeyword("_ZARN_BAKE_ADDITIONAL_LIGHTING"); }
