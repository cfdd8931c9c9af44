/*
 * Turns shader text into programs, kept by name in one table. Find and Add hand the text to Parse,
 * which splits it into settings, a vertex part and a fragment part and throws
 * std::invalid_argument on bad form. Variant then picks or compiles the program for a set of
 * keywords and features, and keeps the result for later draws, failed ones too. Parsing again
 * drops the kept variants, so a pointer from Variant must not be held beyond that.
 */
#include "host/draw/Shader.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <stdexcept>

#include "host/base/Log.h"
#include "host/draw/BuiltIn.h"
#include "host/draw/DrawStats.h"
#include "host/draw/RenderQuality.h"
#include "host/draw/ShaderVariant.h"
#include "host/draw/shaders/ShaderTexts.h"

namespace host {

REGISTER(Shader);

namespace {

struct {
  std::map<std::string, Ref<Shader>, std::less<>> byName;
  PropertyBlock values;
  Keywords keywords;
} shaders;

[[noreturn]] void Refuse(const std::string& reason) { throw std::invalid_argument(reason); }

// Cuts the first line off `text`. Both clamps serve a last line without a newline: for "b" the
// line is "b" and one character is removed, not two.
std::string_view NextLine(std::string_view& text) {
  size_t end = std::min(text.find('\n'), text.size());
  std::string_view line = text.substr(0, end);
  text.remove_prefix(std::min(end + 1, text.size()));
  return line;
}

std::string_view NextWord(std::string_view& text) {
  size_t start = text.find_first_not_of(" \t\r");
  if (start == text.npos) return text = {};
  text.remove_prefix(start);
  size_t end = std::min(text.find_first_of(" \t\r"), text.size());
  std::string_view word = text.substr(0, end);
  text.remove_prefix(end);
  return word;
}

// "WORD TYPE NAME;" or "WORD TYPE NAME[COUNT];"
struct Declaration {
  std::string_view type, name;
  uint32_t count = 1;

  // From "uniform highp vec4 _Lamps[8];" this gets type vec4, name _Lamps and count 8. Type and
  // name are views into the line, so they last as long as its text does.
  bool Read(std::string_view line, std::string_view word) {
    if (NextWord(line) != word) return false;
    type = NextWord(line);
    if (type == "highp" || type == "mediump" || type == "lowp") type = NextWord(line);
    name = NextWord(line);
    count = 1;
    size_t bracket = name.find('[');
    if (bracket != name.npos) std::from_chars(name.data() + bracket + 1, name.data() + name.size(), count);
    name = name.substr(0, name.find_first_of("[;"));
    return true;
  }
  // 0 for other types than float and its vectors.
  uint8_t Floats() const { return type == "float" ? 1 : type == "vec2" ? 2 : type == "vec3" ? 3 : type == "vec4" ? 4 : 0; }
};

// Each into the first vector that has room for it.
struct InstancePacker {
  std::vector<InstanceValue> values;
  uint8_t filled[kMostInstanceVectors] = {};

  // What stands in the text in its place.
  std::string Place(const Declaration& one) {
    uint8_t floats = one.Floats();
    if (!floats || one.count != 1 || one.name.empty() || one.name.ends_with(','))
      Refuse("a value of each instance is one float or vector, on a line of its own");
    // A value isn't split between two vectors. After a vec3 and a vec2, a float goes back to the
    // free w of vector 0: its `at` is 3 and its text instance0.w.
    uint8_t* room = std::ranges::find_if(filled, [&](uint8_t used) { return used + floats <= 4; });
    if (room == std::end(filled)) Refuse("more than 20 floats for each instance");
    std::string parts = std::string("xyzw").substr(*room, floats);
    values.push_back({PropertyId(one.name).value, uint8_t((room - filled) * 4 + *room), floats});
    *room += floats;
    return "#define " + std::string(one.name) + " instance" + std::to_string(room - filled) + "." + parts;
  }
};

// With its includes put in; errors keep their line numbers.
std::string Expand(std::string_view text, std::vector<int>& keywords, InstancePacker* packer) {
  // Included text goes in as it stands: #include and `in` lines inside it are not acted on.
  // `packer` is null for the fragment part, whose `in` lines stay.
  std::string whole;
  for (int number = 1; !text.empty(); ++number) {
    std::string_view line = NextLine(text), rest = line;
    if (Declaration one; packer && one.Read(line, "in")) {
      whole += packer->Place(one);
    } else if (NextWord(rest) == "#include") {
      std::string_view name = NextWord(rest);
      const ShaderInclude* include = name.size() > 2 ? FindShaderInclude(name.substr(1, name.size() - 2)) : nullptr;
      if (!include) Refuse("there is nothing to include as " + std::string(name));
      // The directive must start a line, so the text of an include has to end with a newline.
      whole.append(include->text).append("#line " + std::to_string(number + 1));
      if (include->keyword && !std::ranges::count(keywords, PropertyId(include->keyword).value))
        keywords.push_back(PropertyId(include->keyword).value);
    } else {
      whole += line;
    }
    whole += '\n';
  }
  return whole;
}

// What a shader's text says before its parts.
struct Head {
  int queue = 2000, lod = 0;
  std::string_view tag = "SRPDefaultUnlit", fallback;
  PropertyBlock defaults;
  std::vector<int> keywords;

  explicit Head(std::string_view text) {
    while (!text.empty())
      if (std::string_view line = NextLine(text), name = NextWord(line); !name.starts_with("//")) Read(name, line);
  }

 private:
  void Read(std::string_view name, std::string_view line) {
    std::vector<float> values;
    for (std::string_view word = NextWord(line); !word.empty(); word = NextWord(line)) {
      float value = 0;
      if (name == "keywords") {
        keywords.push_back(PropertyId(word).value);
      } else if (name == "tag") {
        tag = word;
      } else if (name == "fallback") {
        fallback = word;
      } else if (word == "white") {
        defaults.SetTexture(name, nullptr);
        defaults.SetTextureScale(name, Vec2(1));
      } else if (std::from_chars(word.data(), word.data() + word.size(), value).ec == std::errc() && std::fabs(value) < 1e9f) {
        // The limit of 1e9 keeps the casts to int below in range, and the comparison also turns
        // away nan and infinity.
        values.push_back(value);
      } else {
        Refuse("a shader's value is no number: " + std::string(word));
      }
    }
    if (values.empty()) return;
    if (name == "queue") queue = int(values[0]);
    else if (name == "lod") lod = int(values[0]);
    else if (values.size() == 1) defaults.SetFloat(name, values[0]);
    else if (values.size() == 4) defaults.SetVector(name, {values[0], values[1], values[2], values[3]});
    else Refuse("a shader's value has one number or four");
  }
};

// Finds the place of a uniform in the program that is in use, once.
void AddUniform(Gpu& gpu, ShaderVariant& variant, const Declaration& one) {
  PropertyId id(one.name);
  if (std::ranges::count(variant.uniforms, id.value, &ShaderVariant::Uniform::id)) return;
  if (std::ranges::count(variant.samplers, id.value, &ShaderVariant::Sampler::id)) return;
  GpuUniform uniform{gpu.UniformLocation(variant.program, std::string(one.name)), GpuUniform::Floats, one.Floats()};
  // Negative where the linked program doesn't use the uniform, for example behind an #ifdef that
  // is off.
  if (uniform.location < 0) return;
  if (one.type == "mat4") {
    uniform.kind = GpuUniform::Matrices;
    uniform.floats = 16;
  } else if (!uniform.floats) {
    uniform.kind = GpuUniform::Ints;
    uniform.floats = 1;
  }
  if (one.type.starts_with("sampler")) {
    // Units follow the order of declaration and are set here once; ShaderVariant::Use then only
    // binds textures to them.
    float unit = float(variant.samplers.size());
    if (unit >= Gpu::kMostTextures) return;
    gpu.SetUniform(uniform, &unit, 1);
    variant.samplers.push_back({id.value, int(unit), one.type == "samplerCube"});
    return;
  }
  // Not a number at first, which equals nothing: so everything is sent once.
  variant.uniforms.push_back({id.value, uniform, one.count, std::vector<float>(uniform.floats * one.count, NAN)});
}

// A program's number holds for the age it was made in. Variants of another age are forgotten
// without DropProgram, as their number could now mean a different program.
void Drop(std::vector<std::unique_ptr<ShaderVariant>>& variants) {
  for (const auto& variant : variants)
    if (variant->program && Gpu::Current() && variant->age == Gpu::Age()) Gpu::Current()->DropProgram(variant->program);
  variants.clear();
}

}  // namespace

Shader::Shader() = default;
Shader::~Shader() { Drop(variants_); }

PropertyBlock& Shader::Globals() { return shaders.values; }
Keywords& Shader::GlobalKeywords() { return shaders.keywords; }

// The table comes before the built-in texts, so a shader added under a built-in's name is the one
// found. A built-in text is parsed when it is first asked for.
Shader* Shader::Find(std::string_view name) {
  if (name == "lit") name = "Lit";  // as published materials name it
  auto found = shaders.byName.find(name);
  if (found != shaders.byName.end() && found->second) return found->second;
  const char* text = BuiltInShader(name);
  if (!text) return nullptr;
  auto* shader = new Shader;
  shader->Name(name);
  shader->Parse(text);
  EndWithWindow(shader);
  return shaders.byName[std::string(name)] = shader;
}

// Tries the text on a separate shader first, so one that throws leaves the table and the shader of
// that name as they were. Without a current Gpu the form alone is checked, and compile errors come
// up in Variant.
Shader* Shader::Add(std::string_view name, std::string_view text) {
  auto fresh = std::make_unique<Shader>();
  fresh->Parse(text);
  if (Gpu* gpu = Gpu::Current()) {
    ShaderVariant trial;
    fresh->Compile(*gpu, trial);
    gpu->DropProgram(trial.program);
  }
  if (auto found = shaders.byName.find(name); found != shaders.byName.end() && found->second) {
    found->second->Parse(text);
    return found->second;
  }
  fresh->Name(name);
  return shaders.byName[std::string(name)] = fresh.release();
}

void Shader::Parse(std::string_view text) {
  // Both marks include their newline, hence the 8 and 10 characters skipped below. A space or
  // carriage return after the word keeps it from being found.
  size_t vertexAt = text.find("#vertex\n"), fragmentAt = text.find("#fragment\n");
  if (vertexAt == text.npos || fragmentAt == text.npos || fragmentAt < vertexAt)
    Refuse("a shader needs the parts #vertex and #fragment");
  // What can be refused is worked out in locals before the first member changes, so a throw leaves
  // the shader with its old text.
  Head head(text.substr(0, vertexAt));
  InstancePacker packer;
  std::string vertex = Expand(text.substr(vertexAt + 8, fragmentAt - vertexAt - 8), head.keywords, &packer);
  std::string fragment = Expand(text.substr(fragmentAt + 10), head.keywords, nullptr);
  if (head.keywords.size() > 31) Refuse("a shader has at most 31 keywords");

  queue_ = head.queue;
  lod_ = head.lod;
  tag_ = head.tag;
  fallback_ = head.fallback;
  defaults_ = std::move(head.defaults);
  keywords_ = std::move(head.keywords);
  instanceValues_ = std::move(packer.values);
  vertex_ = std::move(vertex);
  fragment_ = std::move(fragment);
  features_ = kSkinned | kShadowCaster;
  if ((vertex_ + fragment_).find("_HidePercent") == std::string::npos) features_ |= kHiding;
  // Bit i belongs to name i, so the enum and the names must keep the same order. The leading space
  // keeps _LAMPS from being found inside _VERTEX_LAMPS; a text has to write one before the name,
  // as in "#ifdef _LAMPS".
  for (size_t i = 0; i < std::size(kShaderFeatureNames); ++i)
    for (const std::string* part : {&vertex_, &fragment_})
      if (part->find(std::string(" ") + kShaderFeatureNames[i]) != part->npos) features_ |= 1u << i;
  Drop(variants_);
}

ShaderVariant* Shader::Variant(Gpu& gpu, const Keywords& keywords, uint32_t features) {
  // The fallback must have a lower lod than this shader, so a chain of them ends even if it leads
  // back here. With a maximum of 200, lod 300 gives way to a fallback of 200, but to nothing if
  // that has 300 too.
  if (lod_ > RenderQuality::Current().maximumShaderLod) {
    static ShaderVariant nothing;
    Shader* plainer = Find(fallback_);
    return plainer && plainer->lod_ < lod_ ? plainer->Variant(gpu, keywords, features) : &nothing;
  }
  uint32_t mask = 0;
  for (size_t i = 0; i < keywords_.size(); ++i)
    if (keywords.IsKeywordEnabled(keywords_[i]) || shaders.keywords.IsKeywordEnabled(keywords_[i])) mask |= 1u << i;
  features &= features_;
  for (auto& variant : variants_)
    if (variant->mask == mask && variant->features == features && variant->age == Gpu::Age()) return variant.get();

  std::erase_if(variants_, [](auto& old) { return old->age != Gpu::Age(); });
  ShaderVariant& variant = *variants_.emplace_back(std::make_unique<ShaderVariant>());
  variant.mask = mask;
  variant.features = features;
  variant.age = Gpu::Age();
  variant.defaults = &defaults_;
  // Asks what the shader's text mentions, not what this draw has switched on: _SUN_SHADOWS stands
  // for the lighting text.
  variant.lit = features_ & kSunShadows;
  DrawStats::CountCompile();
  // A failed variant stays in the list with program 0, so later draws find it there and don't
  // compile it again.
  try {
    Compile(gpu, variant);
  } catch (const std::invalid_argument& error) {
    bool told = std::ranges::any_of(variants_, [&](auto& other) { return other.get() != &variant && !other->program; });
    if (!told) Console::Write(LogType::Error, "Shader \"" + Name() + "\" can't be used: " + error.what());
  }
  return &variant;
}

void Shader::Compile(Gpu& gpu, ShaderVariant& variant) const {
  static const PropertyId kCutOut = "_ALPHATEST_ON";
  bool discards = fragment_.find("discard") != fragment_.npos;
  std::string head = "#version 300 es\n";
  for (size_t i = 0; i < keywords_.size(); ++i) {
    // Where the shader has _ALPHATEST_ON, its discard is taken to matter only in variants with
    // that keyword.
    if (variant.mask & 1u << i) head += "#define " + PropertyId(keywords_[i]).Name() + " 1\n";
    else if (keywords_[i] == kCutOut.value) discards = false;
  }
  for (size_t i = 0; i < std::size(kShaderFeatureNames); ++i)
    if (variant.features & 1u << i) head += std::string("#define ") + kShaderFeatureNames[i] + " 1\n";
  head += kBothHead;

  // The index of a name serves as its location: worldX is at 8, which is kWorldLocation, and the
  // instance vectors follow from 11.
  std::vector<std::string> attributes{"position", "normal", "tangent", "color",  "uv0",   "uv1",
                                      "uv2",      "uv3",    "worldX",  "worldY", "worldZ"};
  std::string vertex = head;
  variant.instanced = instanceValues_;
  for (const InstanceValue& value : instanceValues_) {
    // Declares a vector once even if several values share it. For values at 0, 4 and 3 the list
    // grows to 12 and 13 names, and the third finds instance0 there already; instanceSize becomes
    // 13 - 8 = 5.
    if (attributes.size() > size_t(kWorldLocation + kWorldRows + value.at / 4)) continue;
    attributes.push_back("instance" + std::to_string(value.at / 4));
    vertex += "in vec4 " + attributes.back() + ";\n";
  }
  variant.instanceSize = attributes.size() - kWorldLocation;
  vertex += kVertexHead + vertex_ + kVertexTail;
  // A shadow needs its caster's pixels only to cut them out.
  bool plain = variant.features & kShadowCaster && !discards && !(variant.features & kHiding);
  // The empty main also leaves out the uniforms that the fragment part declares, so none of them
  // are sent for such a shadow.
  std::string error, fragment = head + (plain ? "void main() {}\n" : kFragmentHead + fragment_ + kFragmentTail);
  variant.program = gpu.MakeProgram(vertex, fragment, attributes, error);
  std::ranges::replace(error, '\n', ' ');
  if (!variant.program) Refuse(error);

  // Must come before AddUniform, which sets sampler units in the program that is in use.
  gpu.UseProgram(variant.program);
  // Reads the finished texts, so uniforms from the host's heads and from includes are found too,
  // if "uniform" is the first word of their line.
  for (std::string_view part : {std::string_view(vertex), std::string_view(fragment)})
    while (!part.empty())
      if (Declaration one; one.Read(NextLine(part), "uniform")) AddUniform(gpu, variant, one);
}

}  // namespace host
