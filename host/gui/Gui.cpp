#include "host/gui/Gui.h"

#include <imgui/imgui.h>

#include "host/base/Clock.h"
#include "host/base/InvokeEach.h"
#include "host/device/Screen.h"
#include "host/draw/BuiltIn.h"
#include "host/draw/DrawSteps.h"
#include "host/draw/Graphics.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/draw/Texture.h"
#include "host/objects/Loop.h"
#include "host/window/Input.h"

namespace host {
namespace {

constexpr float kFontSize = 26;

struct Vertex {
  Vec3 position;
  Color32 color;
  Vec2 uv;
};

struct State {
  State() {
    ImGui::SetCurrentContext(context);
    ImGuiIO& io = ImGui::GetIO();
    io.IniFilename = nullptr;
    ImFontConfig font;
    font.SizePixels = kFontSize;
    io.Fonts->AddFontDefault(&font);
    io.Fonts->Build();
    ImGui::GetStyle().Colors[ImGuiCol_Button] = {0.15f, 0.2f, 0.3f, 0.9f};
  }

  ImGuiContext* context = ImGui::CreateContext();
  bool shows = false;
  Ref<Texture> glyphs;
  Ref<Mesh> mesh;
  Ref<Material> material;
  std::vector<Vertex> vertices;
};

State* state = nullptr;

void Run() {
  if (state) state->shows = false;
  if (!Gui::Drawing()) return;
  if (!state) state = new State;
  ImGui::SetCurrentContext(state->context);
  ImGuiIO& io = ImGui::GetIO();
  io.DisplaySize = {float(Screen::Width()), float(Screen::Height())};
  io.DeltaTime = std::max(Clock::RealDeltaTime(), 1e-4f);
  io.MousePos = {Input::MousePosition().x, io.DisplaySize.y - Input::MousePosition().y};
  io.MouseWheel = Input::ScrollDelta().y;
  for (int button = 0; button < 3; ++button) io.MouseDown[button] = Input::MouseButton(button);
  ImGui::NewFrame();
  ImGui::SetNextWindowPos({0, 0});
  ImGui::SetNextWindowSize(io.DisplaySize);
  ImGui::Begin("screen", nullptr,
               ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoBackground | ImGuiWindowFlags_NoMove |
                   ImGuiWindowFlags_NoScrollWithMouse | ImGuiWindowFlags_NoBringToFrontOnFocus);
  InvokeEach(Gui::Drawing());
  ImGui::End();
  ImGui::Render();
  state->shows = true;
}

void MakeThings() {
  unsigned char* pixels;
  int width, height;
  ImGui::GetIO().Fonts->GetTexDataAsAlpha8(&pixels, &width, &height);
  EndWithWindow(state->glyphs = new Texture(width, height, TextureFormat::R8));
  state->glyphs->SetBytes(0, 0, width, height, {pixels, size_t(width * height)});
  EndWithWindow(state->mesh = new Mesh);
  EndWithWindow(state->material = new Material("text"));
  state->material->EnableKeyword("_CLIP_RECT");
}

void Draw(Gpu& gpu) {
  static constexpr VertexField kLayout[] = {{VertexPart::Position, 3}, {VertexPart::Color, 0}, {VertexPart::Uv0, 2}};
  static const PropertyId clip = "_ClipRect";
  static const Mat4 same(1);
  if (!state || !state->shows) return;
  ImGui::SetCurrentContext(state->context);
  if (!state->glyphs) MakeThings();
  const ImDrawData& data = *ImGui::GetDrawData();
  float top = data.DisplaySize.y;
  for (const ImDrawList* list : std::span(data.CmdLists, size_t(data.CmdListsCount))) {
    state->vertices.clear();
    for (const ImDrawVert& v : list->VtxBuffer)
      state->vertices.push_back({{v.pos.x, top - v.pos.y, 0}, std::bit_cast<Color32>(v.col), {v.uv.x, v.uv.y}});
    for (const ImDrawCmd& part : list->CmdBuffer) {
      if (part.ElemCount == 0) continue;
      state->mesh->Fill<Vertex>(kLayout, state->vertices,
                                std::span<const uint16_t>(&list->IdxBuffer[int(part.IdxOffset)], part.ElemCount));
      state->material->SetVector(clip, {part.ClipRect.x, top - part.ClipRect.w, part.ClipRect.z, top - part.ClipRect.y});
      DrawNow(gpu, *state->mesh, 0, {&same, 1}, *state->material, nullptr, state->glyphs);
    }
  }
}

}  // namespace

Action<>& Gui::Drawing() {
  static auto* handlers = (Loop::BeforeDraw() += &Run, Graphics::DrawingOver() += &Draw, new Action<>);
  return *handlers;
}

void Gui::Label(const Rect& place, const std::string& text, const Color& color, float fontSize) {
  ImVec4 clip(place.x, place.y, place.xMax(), place.yMax());
  ImGui::GetWindowDrawList()->AddText(nullptr, fontSize, {place.x, place.y}, std::bit_cast<ImU32>(ToColor32(color)), text.c_str(),
                                      nullptr, 0, &clip);
}

bool Gui::Button(const Rect& place, const std::string& text, float fontSize) {
  ImGui::SetCursorScreenPos({place.x, place.y});
  ImGui::SetWindowFontScale(fontSize / kFontSize);
  bool pressed = ImGui::Button(text.c_str(), {place.width, place.height});
  ImGui::SetWindowFontScale(1);
  return pressed;
}

}  // namespace host
