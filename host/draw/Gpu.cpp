#include "host/draw/Gpu.h"

#include "host/draw/Graphics.h"
#include "host/objects/Loop.h"

namespace host {

namespace {
Gpu* current = nullptr;
int age = 0;
}  // namespace

Gpu* Gpu::Current() { return current; }
int Gpu::Age() { return age; }
bool Gpu::Paints = true;

void Gpu::Use(Gpu* gpu) {
  static const bool drawn = (Loop::Draw() += &Graphics::DrawCameras, true);
  current = gpu, age += drawn;
}

}  // namespace host
