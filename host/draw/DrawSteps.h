#pragma once
// What cameras, passes and Graphics share. Used by the host's drawing alone.
#include <span>

#include "host/base/Guarded.h"
#include "host/base/Math.h"

namespace host {

class DrawList;
class Gpu;
class Material;
class Mesh;
class PropertyBlock;
class RenderTexture;
class SceneLight;
class Texture;

// What stands in for the screen while a larger picture of it is taken; else none.
RenderTexture*& ScreenInstead();
// What a window has shown can't be read from it any more.
void ScreenWasShown();
// The next calls draw into all of the target; none is the screen.
void Aim(Gpu& gpu, RenderTexture* target);
void LookThrough(Gpu& gpu, const Mat4& viewProjection, bool mirrored = false);
// Draws one thing at once.
void DrawNow(Gpu& gpu, Mesh& mesh, int submesh, std::span<const Mat4> worlds, Material& material, const PropertyBlock* properties,
             Texture* texture = nullptr, const SceneLight* light = nullptr);
// Fills the target with a texture; through "blit" where there is no material.
void FillTarget(Gpu& gpu, Texture* source, Material* material);
// Adds the instances that this frame draws.
void CollectInstances(DrawList& list);

}  // namespace host
