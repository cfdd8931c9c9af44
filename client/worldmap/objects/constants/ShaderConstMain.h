/*
 * Holds shader property ids, each built once from its name and shared by the whole program through
 * inline statics, so that code setting material values need not repeat the strings.
 */
#pragma once
#include "host/draw/PropertyBlock.h"

namespace SlgGame {

// Of the lit shader's surface.
struct Property {
  static inline const host::PropertyId SurfaceTypeID = "_Surface", SrcBlendID = "_SrcBlend", DstBlendID = "_DstBlend",
                                       SrcBlendAlphaID = "_SrcBlendAlpha", DstBlendAlphaID = "_DstBlendAlpha",
                                       BlendModePreserveSpecularID = "_BlendModePreserveSpecular", ZWriteID = "_ZWrite";
};

// Of alliances' banners.
struct ShaderConstMain {
  // A name here must match the shader's property exactly.
  static inline const host::PropertyId AlncFlagFrameTexId = "_FrameTex", AlncFlagShapeTexId = "_ShapeTex",
                                       AlncFlagPatternTexId = "_PatternTex", AlncFlagBannerColorId = "_BannerColor";
};

}  // namespace SlgGame
