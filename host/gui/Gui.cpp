/*
 * Runs Dear ImGui for tools, in two halves of the frame. Before drawing, Run feeds it the screen
 * and the mouse, opens one window over the whole screen and calls the handlers; once everything
 * else is drawn, Draw turns the resulting lists into meshes. Both share one state, made in the
 * first frame that has a listener. The controls use that state and the open window, so they may be
 * called only from a handler.
 */
#include "host/gui/Gui.h"

#include <imgui/imgui.h>

#include <set>

#include "host/base/Clock.h"
#include "host/base/InvokeEach.h"
#include "host/base/Text.h"
#include "host/canvas/Font.h"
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
    // CreateContext keeps an earlier context current if there is one, so this one is chosen
    // explicitly.
    ImGui::SetCurrentContext(context);
    // Without a name ImGui writes no settings file.
    ImGui::GetIO().IniFilename = nullptr;
    ImGui::GetStyle().Colors[ImGuiCol_Button] = {0.15f, 0.2f, 0.3f, 0.9f};
  }

  // The atlas holds only what was asked for: a whole Chinese font would fill megabytes.
  void MakeAtlas() {
    ImFontAtlas& atlas = *ImGui::GetIO().Fonts;
    atlas.Clear();
    ImFontConfig font;
    font.SizePixels = kFontSize;
    atlas.AddFontDefault(&font);
    // The atlas keeps only a pointer to the ranges, so they must live until Build is done.
    std::vector<ImWchar> ranges;
    // A range is a pair of first and last character, so each one goes in twice; a single 0 ends
    // the list.
    for (char32_t character : wanted) ranges.insert(ranges.end(), 2, ImWchar(character));
    ranges.push_back(0);
    if (Font* fallback = Gui::Fallback(); fallback && !wanted.empty() && !fallback->Data().empty()) {
      // Merging puts these glyphs into the default font, so one text can mix both.
      font.MergeMode = true;
      // The bytes belong to the Font, and the atlas must not free them.
      font.FontDataOwnedByAtlas = false;
      atlas.AddFontFromMemoryTTF(const_cast<uint8_t*>(fallback->Data().data()), int(fallback->Data().size()), kFontSize, &font,
                                 ranges.data());
    }
    atlas.Build();
    atlas.ClearInputData();
    // Draw makes a new texture when it finds none, and so picks up the new atlas.
    DestroyNow(glyphs);
    atlasStale = false;
  }

  void Want(std::string_view text) {
    // The default font covers characters up to 0xff, and those above 0xffff do not fit into 16
    // bits. Only one that is new to the set makes the atlas stale.
    for (size_t at = 0; at < text.size();)
      if (char32_t character = NextCharacter(text, at); character > 0xff && character <= 0xffff)
        atlasStale |= wanted.insert(character).second;
  }

  ImGuiContext* context = ImGui::CreateContext();
  bool shows = false, atlasStale = true;
  std::set<char32_t> wanted;
  Ref<Texture> glyphs;
  Ref<Mesh> mesh;
  Ref<Material> material;
  std::vector<Vertex> vertices;
};

State* state = nullptr;

void Run() {
  // Cleared first, so that Draw shows no old picture once the last listener has gone.
  if (state) state->shows = false;
  if (!Gui::Drawing()) return;
  if (!state) state = new State;
  ImGui::SetCurrentContext(state->context);
  // The atlas must not change between NewFrame and Render, so characters that handlers ask for
  // below wait for the next frame.
  if (state->atlasStale) state->MakeAtlas();
  ImGuiIO& io = ImGui::GetIO();
  io.DisplaySize = {float(Screen::Width()), float(Screen::Height())};
  // ImGui insists on a time step above zero.
  io.DeltaTime = std::max(Clock::RealDeltaTime(), 1e-4f);
  // Input counts y from the bottom and ImGui from the top: at height 1080, 1000 becomes 80.
  io.MousePos = {Input::MousePosition().x, io.DisplaySize.y - Input::MousePosition().y};
  io.MouseWheel = Input::ScrollDelta().y;
  for (int button = 0; button < 3; ++button) io.MouseDown[button] = Input::MouseButton(button);
  ImGui::NewFrame();
  ImGui::SetNextWindowPos({0, 0});
  ImGui::SetNextWindowSize(io.DisplaySize);
  // The window is bare and fixed at the origin, so its coordinates are the screen's. It also stays
  // behind windows that handlers open themselves.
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
  // Only the glyphs change with the atlas; mesh and material are made once.
  if (state->mesh) return;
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
    // Each part has its own clip rectangle and so its own draw. The indices count from the start
    // of the list's vertices, so all of these go along each time.
    for (const ImDrawCmd& part : list->CmdBuffer) {
      if (part.ElemCount == 0) continue;
      state->mesh->Fill<Vertex>(kLayout, state->vertices,
                                std::span<const uint16_t>(&list->IdxBuffer[int(part.IdxOffset)], part.ElemCount));
      // Turning y over swaps the lower and the upper edge: at height 1080, 100 to 300 becomes 780
      // to 980.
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

Ref<Font>& Gui::Fallback() {
  static Ref<Font> font;
  return font;
}

void Gui::Label(const Rect& place, const std::string& text, const Color& color, float fontSize, Align align) {
  state->Want(text);
  ImVec2 size = ImGui::GetFont()->CalcTextSizeA(fontSize, FLT_MAX, 0, text.c_str());
  // A text 100 wide in a place 300 wide moves right by 100. If it is wider than the place the
  // offset is negative, and it sticks out equally on both sides.
  ImVec2 at(place.x + (align == Align::Middle ? (place.width - size.x) / 2 : 0),
            place.y + (align != Align::UpperLeft ? (place.height - size.y) / 2 : 0));
  ImGui::GetWindowDrawList()->AddText(nullptr, fontSize, at, std::bit_cast<ImU32>(ToColor32(color)), text.c_str());
}

void Gui::Toggle(const Rect& place, bool& on, const std::string& text, float fontSize) {
  ImGui::SetCursorScreenPos({place.x, place.y});
  // ImGui derives the control's identity from the text, so two toggles with the same text in one
  // window get in each other's way. The switch comes before the label, which shows the new state
  // at once.
  if (ImGui::InvisibleButton(text.c_str(), {place.width, place.height})) on = !on;
  Label(place, (on ? "[x]" : "[ ]") + text, {}, fontSize, Align::MiddleLeft);
}

bool Gui::Button(const Rect& place, const std::string& text, float fontSize) {
  state->Want(text);
  ImGui::SetCursorScreenPos({place.x, place.y});
  // The scale is relative to the atlas size: 48 / 26 is about 1.85. It belongs to the window, so
  // it is put back to 1 for whatever follows.
  ImGui::SetWindowFontScale(fontSize / kFontSize);
  bool pressed = ImGui::Button(text.c_str(), {place.width, place.height});
  ImGui::SetWindowFontScale(1);
  return pressed;
}

}  // namespace host
