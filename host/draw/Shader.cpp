#include "host/draw/Shader.h"

#include <algorithm>
#include <charconv>
#include <cstring>
#include <map>
#include <stdexcept>

#include "host/base/Log.h"
#include "host/draw/BuiltIn.h"
#include "host/draw/Material.h"
#include "host/draw/ShaderVariant.h"
#include "host/draw/Texture.h"

namespace host {

REGISTER(Shader);

namespace {

struct {
  std::map<std::string, Ref<Shader>, std::less<>> byName;
  PropertyBlock values;
  Keywords keywords;
} shaders;

const char* const kBothHead =
    "precision highp float;\nprecision highp int;\n"
    "uniform mat4 _ViewProjection;\nuniform vec3 _CameraPosition;\nuniform float _Time;\n";
const char* const kVertexHead =
    "in vec3 position;\nin vec3 normal;\nin vec4 tangent;\nin vec4 color;\n"
    "in vec4 uv0;\nin vec4 uv1;\nin vec4 uv2;\nin vec4 uv3;\nin mat4 _World;\n#line 1\n";
const char* const kFragmentHead = "out vec4 pixel;\n#line 1\n";

std::string_view NextWord(std::string_view& text) {
  size_t start = text.find_first_not_of(" \t\r");
  if (start == text.npos) return text = {};
  text.remove_prefix(start);
  size_t end = std::min(text.find_first_of(" \t\r"), text.size());
  std::string_view word = text.substr(0, end);
  text.remove_prefix(end);
  return word;
}

// Calls found(type, name, count) for each "WORD TYPE NAME;" or "WORD TYPE NAME[COUNT];" that starts a line.
template <class Found>
void Declarations(std::string_view text, std::string_view word, Found found) {
  while (!text.empty()) {
    size_t end = std::min(text.find('\n'), text.size());
    std::string_view line = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    if (NextWord(line) != word) continue;
    std::string_view type = NextWord(line);
    if (type == "highp" || type == "mediump" || type == "lowp") type = NextWord(line);
    std::string_view name = NextWord(line);
    uint32_t count = 1;
    size_t bracket = name.find('[');
    if (bracket != name.npos) std::from_chars(name.data() + bracket + 1, name.data() + name.size(), count);
    found(type, name.substr(0, name.find_first_of("[;")), count);
  }
}

}  // namespace

Shader::Shader() = default;
Shader::~Shader() = default;

PropertyBlock& Shader::Globals() { return shaders.values; }
Keywords& Shader::GlobalKeywords() { return shaders.keywords; }

Shader* Shader::Find(std::string_view name) {
  auto found = shaders.byName.find(name);
  if (found != shaders.byName.end() && found->second) return found->second;
  const char* text = BuiltInShader(name);
  if (!text) return nullptr;
  Shader* shader = Add(name, text);
  EndWithWindow(shader);
  return shader;
}

Shader* Shader::Add(std::string_view name, std::string_view text) {
  auto found = shaders.byName.find(name);
  Shader* shader = found == shaders.byName.end() ? nullptr : found->second.get();
  std::unique_ptr<Shader> fresh(shader ? nullptr : new Shader);
  (shader ? shader : fresh.get())->Parse(text);
  if (shader) return shader;
  fresh->Name(name);
  return shaders.byName[std::string(name)] = fresh.release();
}

void Shader::Parse(std::string_view text) {
  size_t vertex = text.find("#vertex\n"), fragment = text.find("#fragment\n");
  if (vertex == text.npos || fragment == text.npos || fragment < vertex)
    throw std::invalid_argument("a shader needs the parts #vertex and #fragment");
  int queue = 2000;
  PropertyBlock defaults;
  std::vector<int> keywords;
  std::string_view head = text.substr(0, vertex);
  while (!head.empty()) {
    size_t end = std::min(head.find('\n'), head.size());
    std::string_view line = head.substr(0, end), name = NextWord(line);
    head.remove_prefix(std::min(end + 1, head.size()));
    std::vector<float> values;
    for (std::string_view word = NextWord(line); !word.empty(); word = NextWord(line)) {
      float value = 0;
      if (name == "keywords") keywords.push_back(PropertyId(word).value);
      else if (word == "white") defaults.SetTexture(name, nullptr), defaults.SetTextureScale(name, Vec2(1));
      else if (std::from_chars(word.data(), word.data() + word.size(), value).ec == std::errc()) values.push_back(value);
      else throw std::invalid_argument("a shader's value is no number: " + std::string(word));
    }
    if (name == "queue" && !values.empty()) queue = int(values[0]);
    else if (values.size() == 1) defaults.SetFloat(name, values[0]);
    else if (values.size() == 4) defaults.SetVector(name, {values[0], values[1], values[2], values[3]});
    else if (!values.empty()) throw std::invalid_argument("a shader's value has one number or four");
  }
  if (keywords.size() > 31) throw std::invalid_argument("a shader has at most 31 keywords");
  queue_ = queue, defaults_ = std::move(defaults), keywords_ = std::move(keywords);
  vertex_ = text.substr(vertex + 8, fragment - vertex - 8);
  fragment_ = text.substr(fragment + 10);
  variants_.clear();
}

ShaderVariant* Shader::Variant(Gpu& gpu, const Keywords& keywords) {
  uint32_t mask = 0;
  for (size_t i = 0; i < keywords_.size(); ++i)
    if (keywords.IsKeywordEnabled(keywords_[i]) || shaders.keywords.IsKeywordEnabled(keywords_[i])) mask |= 1u << i;
  for (auto& variant : variants_)
    if (variant->mask == mask && variant->age == Gpu::Age()) return variant.get();

  std::erase_if(variants_, [](auto& old) { return old->age != Gpu::Age(); });
  ShaderVariant& variant = *variants_.emplace_back(std::make_unique<ShaderVariant>());
  variant.mask = mask, variant.age = Gpu::Age();
  std::string head = "#version 300 es\n";
  for (size_t i = 0; i < keywords_.size(); ++i)
    if (mask & 1u << i) head += "#define " + PropertyId(keywords_[i]).Name() + " 1\n";
  head += kBothHead;
  std::vector<std::string> attributes{"position", "normal", "tangent", "color", "uv0", "uv1", "uv2", "uv3", "_World", "", "", ""};
  Declarations(vertex_, "in", [&](std::string_view, std::string_view name, uint32_t) {
    variant.instanced.push_back(PropertyId(name).value);
    attributes.emplace_back(name);
  });
  std::string error, vertex = head + kVertexHead + vertex_, fragment = head + kFragmentHead + fragment_;
  if (variant.instanced.size() > size_t(kMostInstanceValues)) error = "more than 4 values for each instance";
  else variant.program = gpu.MakeProgram(vertex, fragment, attributes, error);
  if (!variant.program) {
    Console::Write(LogType::Error, "Shader \"" + Name() + "\" can't be used: " + error);
    return &variant;
  }
  gpu.UseProgram(variant.program);
  auto add = [&](std::string_view type, std::string_view name, uint32_t count) {
    PropertyId id(name);
    for (auto& known : variant.uniforms)
      if (known.id == id.value) return;
    for (auto& known : variant.samplers)
      if (known.id == id.value) return;
    GpuUniform uniform{gpu.UniformLocation(variant.program, std::string(name)), GpuUniform::Floats, 1};
    if (uniform.location < 0) return;
    if (type.starts_with("sampler")) {
      int unit = int(variant.samplers.size());
      float place = float(unit);
      uniform.kind = GpuUniform::Ints;
      gpu.SetUniform(uniform, &place, 1);
      variant.samplers.push_back({id.value, unit, type == "samplerCube"});
      return;
    }
    if (type == "mat4") uniform.kind = GpuUniform::Matrices, uniform.floats = 16;
    else if (type == "int") uniform.kind = GpuUniform::Ints;
    else if (type.starts_with("vec")) uniform.floats = uint8_t(type[3] - '0');
    // Not a number at first, which equals nothing: so everything is sent once.
    variant.uniforms.push_back({id.value, uniform, count, std::vector<float>(uniform.floats * count, NAN)});
  };
  Declarations(vertex, "uniform", add);
  Declarations(fragment, "uniform", add);
  return &variant;
}

bool ShaderVariant::NeedsOwnDraw(const PropertyBlock& block) const {
  for (const PropertyBlock::Entry& entry : block.Entries()) {
    for (const Uniform& uniform : uniforms)
      if (uniform.id == entry.id) return true;
    for (const Sampler& sampler : samplers)
      if (sampler.id == entry.id) return true;
  }
  return false;
}

void ShaderVariant::Use(Gpu& gpu, const Material& material, const PropertyBlock* block, Texture* mainTexture) {
  static const PropertyId kMainTexture = "_MainTex";
  const PropertyBlock* const places[] = {block, &material, &shaders.values};
  auto find = [&](int id, const PropertyBlock*& owner) -> const PropertyBlock::Entry* {
    for (const PropertyBlock* place : places)
      if (const PropertyBlock::Entry* entry = place ? place->Find(id) : nullptr) return owner = place, entry;
    return nullptr;
  };
  gpu.UseProgram(program);
  gpu.UseState(StateOf(material));
  for (Uniform& uniform : uniforms) {
    const PropertyBlock* owner = nullptr;
    const PropertyBlock::Entry* entry = find(uniform.id, owner);
    bool changed = false;
    size_t floats = uniform.gpu.floats;
    for (size_t i = 0; i < uniform.count; ++i) {
      for (size_t k = 0; k < floats; ++k) {
        float value = entry && i < entry->count && k < entry->floats ? owner->Floats(*entry)[i * entry->floats + k] : 0;
        float& sent = uniform.sent[i * floats + k];
        if (std::memcmp(&sent, &value, sizeof value)) sent = value, changed = true;
      }
    }
    if (changed) gpu.SetUniform(uniform.gpu, uniform.sent.data(), int(uniform.count));
  }
  for (const Sampler& sampler : samplers) {
    const PropertyBlock* owner = nullptr;
    const PropertyBlock::Entry* entry = find(sampler.id, owner);
    Texture* texture = entry && !entry->floats ? owner->TextureOf(*entry) : nullptr;
    if (mainTexture && sampler.id == kMainTexture.value) texture = mainTexture;
    if (!texture || texture->IsCube() != sampler.cube) texture = WhiteTexture(sampler.cube);
    gpu.UseTexture(sampler.unit, texture->Ready());
  }
}

RenderState StateOf(const Material& material) {
  RenderState state;
  static const struct {
    PropertyId id;
    uint8_t RenderState::* field;
  } bytes[] = {
      {"_SrcBlend", &RenderState::srcBlend},
      {"_DstBlend", &RenderState::dstBlend},
      {"_Cull", &RenderState::cull},
      {"_ZTest", &RenderState::zTest},
      {"_ZWrite", &RenderState::zWrite},
      {"_ColorMask", &RenderState::colorMask},
      {"_Stencil", &RenderState::stencil},
      {"_StencilComp", &RenderState::stencilCompare},
      {"_StencilOp", &RenderState::stencilPass},
      {"_StencilReadMask", &RenderState::stencilReadMask},
      {"_StencilWriteMask", &RenderState::stencilWriteMask},
  };
  for (const auto& byte : bytes)
    if (const auto* entry = material.Find(byte.id); entry && entry->floats)
      state.*byte.field = uint8_t(std::clamp(*material.Floats(*entry), 0.0f, 255.0f));
  static const PropertyId factor = "_OffsetFactor", units = "_OffsetUnits";
  state.offsetFactor = material.GetFloat(factor), state.offsetUnits = material.GetFloat(units);
  return state;
}

}  // namespace host
