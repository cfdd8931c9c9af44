/*
 * Holds the graphics processor in use and counts each change of it. The first Use also hooks the
 * drawing of frames into the loop.
 */
#include "host/draw/Gpu.h"

#include "host/draw/Graphics.h"
#include "host/draw/RenderQuality.h"
#include "host/objects/Loop.h"

namespace host {

namespace {
Gpu* current = nullptr;
int age = 0;

void DrawFrame() {
  if (RenderQuality::Current().DrawsThisFrame()) Graphics::DrawCameras();
}
}  // namespace

Gpu* Gpu::Current() { return current; }
int Gpu::Age() { return age; }
bool Gpu::Paints = true;

void Gpu::Use(Gpu* gpu) {
  // Runs once, however often Use is called; `drawn` is true, so it adds 1.
  static const bool drawn = (Loop::Draw() += &DrawFrame, true);
  current = gpu;
  age += drawn;
}

}  // namespace host
