/*
 * Turns the packed bytes of a bundle's asset into a living object in two stages. Gather follows
 * the names an asset uses and collects shared PreparedAssets, and Decode reads and parses each of
 * them under its own lock, on whichever thread comes first. Get then gives the object that still
 * lives, or has Make build one from the decoded content; names inside that content go through
 * Find, which comes back to Get, so building is recursive. Errors are left in the PreparedAsset,
 * from where Get writes them once. The list of open files is shared between threads and has its
 * own lock.
 */
#include "host/assets/AssetLoader.h"

#include <mutex>

#include "host/assets/BuiltIn.h"
#include "host/assets/Nesting.h"
#include "host/assets/ObjectReader.h"
#include "host/assets/TextAsset.h"
#include "host/base/Log.h"
#include "host/base/Strings.h"
#include "host/canvas/Font.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/draw/Sprite.h"
#include "host/objects/DataAsset.h"
#include "host/objects/GameObject.h"

namespace host {
namespace {

// The lock guards the list alone. The files are held by shared pointers, so one that was taken
// from the list stays usable after the lock is released.
struct OpenFiles {
  std::mutex lock;
  std::vector<std::shared_ptr<BundleFile>> files;
};

// Made on first use and never destroyed, so a thread that still runs while the process ends finds
// a working lock.
OpenFiles& The() {
  static OpenFiles* open = new OpenFiles;
  return *open;
}

// None where no open bundle has the asset.
std::shared_ptr<BundleFile> OpenFileWith(const std::string& asset) {
  // The result is a copy of the shared pointer, so the file outlives the lock even if Closed takes
  // it off the list right afterwards. Where two open files have the same name, the one opened
  // first wins.
  std::lock_guard guard(The().lock);
  auto& files = The().files;
  auto found = std::ranges::find_if(files, [&](auto& file) { return file->Find(asset) >= 0; });
  return found == files.end() ? nullptr : *found;
}

// How a picture is sampled, and cut where it is used as a sprite.
struct PictureSettings {
  // These values hold for each picture without a settings file, and for each field that the
  // settings leave out.
  bool mips = false;
  bool cube = false;    // six square faces, from the top: +x, -x, +y, -y, +z, -z
  bool floats = false;  // each pixel's four bytes are one float, and four pixels one of the texture's
  int anisotropy = 1;
  std::string filter = "bilinear", wrap = "clamp";
  float pixelsPerUnit = 100;
  // One value fills both parts: the pivot is the middle of the picture.
  Vec2 pivot{0.5f};
  Vec4 border{0}, padding{0};  // left, bottom, right, top

  explicit PictureSettings(const AssetEntry& entry) {
    if (entry.settings.empty()) return;
    // With exceptions turned off, malformed text gives a discarded value instead of a throw, so
    // bad settings can't break off the making of a texture.
    Json json = Json::parse(entry.settings, nullptr, false);
    JsonFields(json, entry.name, {}).Read(*this);
  }
  void Fields(FieldList& f) {
    f("mips", mips);
    f("cube", cube);
    f("floats", floats);
    f("anisotropy", anisotropy);
    f("filter", filter);
    f("wrap", wrap);
    f("pixelsPerUnit", pixelsPerUnit);
    f("pivot", pivot);
    f("border", border);
    f("padding", padding);
  }
};

// Cuts a tall picture into its six faces, row by row. With a side of 2 the picture is 2 wide and
// 12 high: row 5 from the top is face 5 / 2 = 2, and there row 5 % 2 = 1. Rows of a Picture are
// stored from the bottom, so that row is read from 12 - 1 - 5 = 6.
Texture* MakeCube(const Picture& picture, bool mips, std::string& error) {
  int side = picture.width;
  if (picture.height != 6 * side) {
    error = "a cube is six times as high as wide";
    return nullptr;
  }
  auto* cube = new Texture(side, side, TextureFormat::Rgba8, mips, true);
  // A cube's rows count from the top.
  for (int row = 0; row < picture.height; ++row)
    cube->SetPixels(0, row % side, side, 1, std::span(picture.pixels).subspan(size_t(picture.height - 1 - row) * size_t(side)),
                    row / side);
  return cube;
}

// Four pixels of four bytes are the 16 bytes of one Vec4, so a picture 8 wide becomes a texture 2
// wide, with the height unchanged.
Texture* MakeFloats(const Picture& picture, std::string& error) {
  if (picture.width % 4) {
    error = "a picture of floats has four pixels for each of the texture's";
    return nullptr;
  }
  std::vector<Vec4> values(picture.pixels.size() / 4);
  // The bytes are taken over as they lie, in the machine's own order for floats; no channel is
  // scaled or converted.
  std::memcpy(&values[0].x, picture.pixels.data(), values.size() * sizeof(Vec4));
  // A single NaN refuses the whole picture, but infinities pass.
  if (std::ranges::any_of(values, [](const Vec4& v) { return glm::any(glm::isnan(v)); })) {
    error = "it holds what is no number";
    return nullptr;
  }
  auto* texture = new Texture(picture.width / 4, picture.height, TextureFormat::RgbaFloat);
  texture->SetFloats(values);
  return texture;
}

// The place of a word in a list; 0, with an error, for others.
int Choice(const std::string& word, std::initializer_list<std::string_view> words, const std::string& where) {
  // Callers cast the place to an enum, so the order of the words must follow the order of that
  // enum's values.
  auto found = std::find(words.begin(), words.end(), word);
  if (found != words.end()) return int(found - words.begin());
  Console::Write(LogType::Error, where + ": there is no \"" + word + "\"");
  // The first word of the list is not the default of the settings: a misspelt filter gives "point"
  // and not "bilinear", a misspelt wrap "repeat" and not "clamp".
  return 0;
}

}  // namespace

// The folders go first, so a dot in a folder's name doesn't count. Without a slash npos + 1 is 0
// and nothing is removed; without a dot the whole rest stays. Only the last extension is cut:
// "fonts/main.ttf.json" gives "main.ttf". The result points into the caller's text and must not
// outlive it.
std::string_view StemOf(std::string_view name) {
  name.remove_prefix(name.find_last_of('/') + 1);
  return name.substr(0, name.find_last_of('.'));
}

void AssetLoader::Opened(std::shared_ptr<BundleFile> file) {
  std::lock_guard guard(The().lock);
  The().files.push_back(std::move(file));
}

// Taking the file off the list and marking it happen under one lock, so OpenFileWith can't hand
// out a file that is already marked. Workers that took it earlier still hold it.
void AssetLoader::Closed(const std::shared_ptr<BundleFile>& file) {
  std::lock_guard guard(The().lock);
  std::erase(The().files, file);
  file->MarkClosed();
}

// Walks depth first through the names an asset uses, across bundles. Nothing is read here; each
// asset only gets its shared PreparedAsset.
void AssetLoader::Gather(const std::shared_ptr<BundleFile>& file, int index, PreparedAssets& prepared) {
  // The place is taken before the walk goes deeper, which ends circles: if A uses B and B uses A,
  // the second visit to A finds its place filled and returns.
  auto [place, fresh] = prepared.try_emplace({file, index});
  if (!fresh) return;
  place->second = file->Share(index);
  for (const std::string& used : file->Entries()[size_t(index)].uses) {
    // The asset's own bundle comes before the others, as in Find, so both stages settle on the
    // same asset where a name exists twice.
    std::shared_ptr<BundleFile> holder = file;
    if (file->Find(used) < 0) holder = OpenFileWith(used);
    const int at = holder ? holder->Find(used) : -1;
    // A name that no open bundle has is passed over without an error, and so is an asset that
    // isn't wanted. The walk doesn't go on below either of them.
    if (at >= 0 && holder->IsWanted(at)) Gather(holder, at, prepared);
  }
}

// May be called again with the same map: places that are filled stay, and what is decoded is not
// decoded twice.
void AssetLoader::Prepare(const std::shared_ptr<BundleFile>& file, int index, PreparedAssets& prepared) {
  Gather(file, index, prepared);
  // An asset whose lock is taken is skipped, so a worker never waits for another one here. It may
  // then be undecoded when this returns, which is why callers have to ask IsPrepared.
  for (auto& [place, asset] : prepared)
    if (std::unique_lock free(asset->lock, std::try_to_lock); free) Decode(*place.first, place.second, *asset);
}

bool AssetLoader::IsPrepared(const PreparedAssets& prepared) {
  return std::ranges::all_of(prepared, [](auto& one) { return one.second->decoded.load(); });
}

// Gives one asset with its content ready, decoding it here if no worker has. The reference stays
// good while the map holds the asset; adding others to a std::map doesn't move it.
PreparedAsset& AssetLoader::Decoded(const std::shared_ptr<BundleFile>& file, int index, PreparedAssets& prepared) {
  std::shared_ptr<PreparedAsset>& asset = prepared[{file, index}];
  // A spent asset has given its content away, so a fresh one is taken from the file. The pointer
  // is empty where Gather never came by.
  if (!asset || asset->spent) asset = file->Share(index);
  // Unlike Prepare this waits for a worker that is in the middle of it, and then Decode has
  // nothing left to do.
  std::lock_guard guard(asset->lock);
  Decode(*file, index, *asset);
  return *asset;
}

// The caller must hold the asset's lock. A failure counts as decoded too: its error stays, and the
// file isn't read again for this PreparedAsset.
void AssetLoader::Decode(const BundleFile& file, int index, PreparedAsset& prepared) {
  if (prepared.decoded) return;
  const AssetEntry& entry = file.Entries()[size_t(index)];
  try {
    prepared.content = file.Read(entry, prepared.error);
    // After a failed read the kind is replaced by Count, which none of the cases below names, so
    // nothing tries to parse what was read.
    switch (prepared.error.empty() ? entry.kind : AssetKind::Count) {
      case AssetKind::Template:
      case AssetKind::Data:
      case AssetKind::Material:
      case AssetKind::Scene:
        // Asked of the raw text, before the parser or anything that walks the Json sees it.
        if (IsNestedTooDeeply(prepared.content)) prepared.error = "it is nested too deeply";
        else prepared.json = Json::parse(prepared.content);
        // The raw text is no longer needed once it is parsed, and dropping it keeps a big asset
        // from lying in memory twice.
        prepared.content.clear();
        break;
      case AssetKind::Picture:
        prepared.picture = Picture::Decode(BytesOf(prepared.content), &prepared.error);
        prepared.content.clear();
        break;
      case AssetKind::Model:
        prepared.model = ReadModel(prepared.content, prepared.error);
        prepared.content.clear();
        break;
      // Texts, shaders and fonts keep their raw content, which Make hands on.
      default: break;
    }
  } catch (const std::exception& e) {
    // Json::parse throws on malformed text. Caught here, that becomes the asset's error and
    // doesn't leave the worker's thread, which would end the process.
    prepared.error = e.what();
  }
  // Set last, because IsPrepared reads it without the lock: whoever sees true also sees the
  // finished content or error.
  prepared.decoded = true;
}

// Decides by kind alone, without reading the asset. As a rule the class that the kind gives must
// be the wanted type or derive from it, so Object fits all kinds but scenes.
bool AssetLoader::CanBe(AssetKind kind, const Type& type) {
  switch (kind) {
    case AssetKind::Scene: return false;
    case AssetKind::Template: return TypeOf<GameObject>().Is(type);
    // The class of a data asset is known only from its content, so a type derived from DataAsset
    // is possible as well; Get finds out whether it is the right one.
    case AssetKind::Data: return type.Is(TypeOf<DataAsset>()) || TypeOf<DataAsset>().Is(type);
    case AssetKind::Picture: return TypeOf<Texture>().Is(type) || TypeOf<Sprite>().Is(type);
    case AssetKind::Model: return TypeOf<Mesh>().Is(type);
    case AssetKind::Material: return TypeOf<Material>().Is(type);
    case AssetKind::Shader: return TypeOf<Shader>().Is(type);
    case AssetKind::Font: return TypeOf<Font>().Is(type);
    default: return TypeOf<TextAsset>().Is(type);
  }
}

// First looks for a living object, then builds. One place can hold several objects, such as a
// texture and the sprite cut from it, so the type decides which of them is meant.
Object* AssetLoader::Get(AssetBundle& bundle, int index, const Type& type, PreparedAssets& prepared) {
  const AssetEntry& entry = bundle.file_->Entries()[size_t(index)];
  auto fail = [&](const std::string& error) {
    Console::Write(LogType::Error, "Cannot load " + entry.name + ": " + error);
    return nullptr;
  };
  Object* made = nullptr;
  for (auto& living : bundle.assets_[size_t(index)]) {
    if (living && living->GetType().Is(type)) return living;
    // Something lives, but as another type. It is kept in mind so that the end can name its type
    // without building the asset again.
    if (living && !made) made = living;
  }
  // Compared by identity and not with Is: only who asks for exactly a Sprite gets one made. A
  // request for any Object goes on to the texture.
  if (entry.kind == AssetKind::Picture && &type == &TypeOf<Sprite>()) return GetSprite(bundle, index, prepared);
  if (entry.kind == AssetKind::Model) {
    if (&type == &TypeOf<GameObject>() || &type == &TypeOf<ModelTakes>()) return GetFigure(bundle, index, type, prepared);
    // The mesh is gone while a figure or takes made from the same model live on. They must not
    // stand in for it, so the mesh is built anew.
    if (type.Is(TypeOf<Mesh>())) made = nullptr;
  }
  if (!made) {
    PreparedAsset& asset = Decoded(bundle.file_, index, prepared);
    if (asset.error.empty()) made = Make(bundle, index, asset, prepared);
    if (!made) {
      // Requests share the PreparedAsset, so a broken asset that many others name is reported by
      // the first one that needs it; the rest get none in silence.
      const bool wasTold = std::exchange(asset.told, true);
      return wasTold ? nullptr : fail(asset.error);
    }
  }
  // For a text asked for as a GameObject this writes "it is a TextAsset, no GameObject". It isn't
  // covered by `told`, so each such request writes its own line.
  return made->GetType().Is(type) ? made : fail("it is a " + made->GetType().Name() + ", no " + type.Name());
}

// Searches the user's own bundle, then the open ones in the order of All, then the built-in one.
// Where none has the name it returns none without an error, and what to say about that is up to
// the caller: MakeMaterial goes on to look elsewhere.
Object* AssetLoader::Find(AssetBundle& user, std::string_view name, const Type& type, PreparedAssets& prepared) {
  auto has = [&](AssetBundle* bundle) { return bundle->file_->Find(name) >= 0; };
  AssetBundle* holder = &user;
  if (!has(holder)) {
    auto& open = AssetBundle::All();
    auto other = std::ranges::find_if(open, has);
    holder = other != open.end() ? *other : BuiltIn::Bundle();
  }
  if (!holder || !has(holder)) return nullptr;
  const int at = holder->file_->Find(name);
  // Marked before loading, so it stays set even if Get fails. UnloadUnused keeps assets that are
  // marked.
  holder->used_[size_t(at)] = true;
  return Get(*holder, at, type, prepared);
}

Object* AssetLoader::Make(AssetBundle& bundle, int index, PreparedAsset& asset, PreparedAssets& prepared) {
  const AssetEntry& entry = bundle.file_->Entries()[size_t(index)];
  Object* made = nullptr;
  switch (entry.kind) {
    // Leaves at once, because MakeTemplate names its object and hands it to the bundle itself,
    // before the fields are read.
    case AssetKind::Template: return MakeTemplate(bundle, index, asset, prepared);
    case AssetKind::Data: made = MakeData(bundle, entry, asset, prepared); break;
    case AssetKind::Scene: asset.error = "it is a scene"; break;
    case AssetKind::Picture: made = MakeTexture(entry, asset); break;
    case AssetKind::Model: made = MakeMesh(asset.model); break;
    case AssetKind::Material: made = MakeMaterial(bundle, entry, asset, prepared); break;
    case AssetKind::Font: made = MakeFont(bundle, entry, asset, prepared); break;
    case AssetKind::Shader: made = MakeShader(entry, asset); break;
    // Moves the content out, so this PreparedAsset can't give a second object; `spent` below
    // records that.
    default: made = new TextAsset(std::move(asset.content)); break;
  }
  if (!made) return nullptr;
  made->Name(StemOf(entry.name));
  bundle.Keep(index, made);
  asset.spent = entry.kind != AssetKind::Model;  // that gives figures and takes as well
  return made;
}

// Works in two passes: first all objects and components are made, then their fields are filled,
// since a field may point at an object further down in the same file.
Object* AssetLoader::MakeTemplate(AssetBundle& bundle, int index, PreparedAsset& asset, PreparedAssets& prepared) {
  const std::string& name = bundle.file_->Entries()[size_t(index)].name;
  ObjectReader reader(name, [&](auto& used, auto& type) { return Find(bundle, used, type, prepared); });
  GameObject* root = reader.Read(asset.json, StemOf(name));
  if (!root) {
    asset.error = "it holds no object";
    return nullptr;
  }
  bundle.Keep(index, root);  // before its fields: templates may point at each other
  // If Panel names Unit and Unit names Panel, the Find for Unit's field meets the Panel kept above
  // and returns it, although its own fields are still being read. Without Keep that would recurse
  // without end.
  reader.ReadFields(root);
  return root;
}

// A shader that isn't accepted throws; its message becomes the error that Get writes.
Object* AssetLoader::MakeShader(const AssetEntry& entry, PreparedAsset& asset) {
  try {
    return Shader::Add(StemOf(entry.name), asset.content);
  } catch (const std::exception& e) {
    asset.error = e.what();
    return nullptr;
  }
}

Object* AssetLoader::MakeTexture(const AssetEntry& entry, PreparedAsset& asset) {
  PictureSettings settings(entry);
  // "cube" wins over "floats" if both are set, and float textures get no mips. Only the plain case
  // moves the picture out; the other two copy from it.
  Texture* texture = settings.cube     ? MakeCube(*asset.picture, settings.mips, asset.error)
                     : settings.floats ? MakeFloats(*asset.picture, asset.error)
                                       : new Texture(std::move(*asset.picture), settings.mips);
  if (!texture) return nullptr;
  texture->AnisoLevel(settings.anisotropy);
  texture->FilterMode(Filter(Choice(settings.filter, {"point", "bilinear", "trilinear"}, entry.name)));
  texture->WrapMode(Wrap(Choice(settings.wrap, {"repeat", "clamp", "mirror"}, entry.name)));
  return texture;
}

Object* AssetLoader::GetSprite(AssetBundle& bundle, int index, PreparedAssets& prepared) {
  // Through Get and not made directly, so the sprite shares the texture that lives already, and a
  // failure has been reported when none comes back.
  auto* texture = static_cast<Texture*>(Get(bundle, index, TypeOf<Texture>(), prepared));
  if (!texture) return nullptr;
  PictureSettings settings(bundle.file_->Entries()[size_t(index)]);
  Rect whole{0, 0, float(texture->Width()), float(texture->Height())};
  auto* sprite = new Sprite(texture, whole, settings.pivot, settings.pixelsPerUnit, settings.border, settings.padding);
  sprite->Name(texture->Name());
  // Kept at the same place as the texture, so ending the asset reaches both.
  bundle.Keep(index, sprite);
  return sprite;
}

// "main.ttf.json" may hold { "face": 0, "fallbacks": ["chinese.ttc"] }.
Object* AssetLoader::MakeFont(AssetBundle& bundle, const AssetEntry& entry, PreparedAsset& asset, PreparedAssets& prepared) {
  struct Settings {
    int face = 0;
    std::vector<Ref<Font>> fallbacks;
    void Fields(FieldList& f) {
      f("face", face);
      // Reading this field loads the other fonts through Find, before this font itself is decoded.
      f("fallbacks", fallbacks);
    }
  } settings;
  if (!entry.settings.empty()) {
    Json json = Json::parse(entry.settings, nullptr, false);
    JsonFields(json, entry.name, [&](auto& used, auto& type) { return Find(bundle, used, type, prepared); }).Read(settings);
  }
  // The exchange leaves the content empty for sure, which a plain move doesn't promise.
  Font* font = Font::Decode(std::exchange(asset.content, {}), entry.name, settings.face);
  if (font) {
    font->Fallbacks() = std::move(settings.fallbacks);
  } else {
    asset.error = "it is no font";
    // Keeps Get from writing a second line; a broken font is expected to give exactly one.
    asset.told = true;
  }
  return font;
}

// { "shader": "lit", "queue": 2000, "keywords": ["_GLOW"], "tags": { "Kind": "Ground" },
//   "values": { "_Color": "#ff8000", "_Cutoff": 0.5, "_MainTex": "grass.png", "_MainTex_ST": [4, 4, 0, 0] } }
Object* AssetLoader::MakeMaterial(AssetBundle& bundle, const AssetEntry& entry, PreparedAsset& asset, PreparedAssets& prepared) {
  struct Description {
    std::string shader = "unlit";
    // Below zero means that the file names none, and the material keeps the queue it was made
    // with.
    int queue = -1;
    std::vector<std::string> keywords;
    void Fields(FieldList& f) {
      f("shader", shader);
      f("queue", queue);
      f("keywords", keywords);
    }
  } description;
  Json tags = Json::object(), values = Json::object();
  if (asset.json.is_object()) {
    // The keys in these two are free names and no fields of Description, so both are taken out
    // before the description is read. One that isn't an object stays in and is left to the field
    // reader.
    for (auto [name, part] : {std::pair("tags", &tags), std::pair("values", &values)})
      if (auto found = asset.json.find(name); found != asset.json.end() && found->is_object()) {
        part->swap(*found);
        asset.json.erase(name);
      }
  }
  JsonFields(asset.json, entry.name, {}).Read(description);
  // A shader asset called "lit.shader" comes before a shader that is already registered as "lit".
  // Find is silent about a missing one, so the error is written only when both fail.
  Shader* shader = static_cast<Shader*>(Find(bundle, description.shader + ".shader", TypeOf<Shader>(), prepared));
  if (!shader) shader = Shader::Find(description.shader);
  if (!shader) {
    asset.error = "there is no shader \"" + description.shader + "\"";
    return nullptr;
  }
  auto* material = new Material(shader);
  if (description.queue >= 0) material->RenderQueue(description.queue);
  for (auto& keyword : description.keywords) material->EnableKeyword(keyword);
  // A tag whose value is no text is passed over without an error.
  for (auto& [name, value] : tags.items())
    if (value.is_string()) material->SetOverrideTag(name, value.get<std::string>());
  for (auto& [name, value] : values.items()) {
    // A number, four of them, a colour or a texture.
    struct Value {
      const char* name;
      float number = 0;
      Vec4 vector{0};
      Ref<Texture> texture;
      enum { Number, Vector, Picture } kind;
      void Fields(FieldList& f) {
        if (kind == Number) f(name, number);
        else if (kind == Vector) f(name, vector);
        else f(name, texture);
      }
    } one{.name = name.c_str()};
    bool color = value.is_string() && value.get_ref<const std::string&>().starts_with("#");
    // 0.5 is a number; [4, 4, 0, 0] and "#ff8000" are vectors; everything else, such as
    // "grass.png", is read as the name of a texture.
    one.kind = value.is_number() ? Value::Number : value.is_array() || color ? Value::Vector : Value::Picture;
    // An object with one pair, like { "_Cutoff": 0.5 }, which is the shape the field reader
    // expects.
    Json alone{{name, value}};
    JsonFields(alone, entry.name, [&](auto& used, auto& type) { return Find(bundle, used, type, prepared); }).Read(one);
    if (one.kind == Value::Number) material->SetFloat(name, one.number);
    else if (one.kind == Value::Vector) material->SetVector(name, one.vector);
    else material->SetTexture(name, one.texture);
  }
  return material;
}

// The file holds one pair: the name of a class and its fields, as in { "Assets.Profile": {
// "speed": 2 } }.
Object* AssetLoader::MakeData(AssetBundle& bundle, const AssetEntry& entry, PreparedAsset& asset, PreparedAssets& prepared) {
  bool one = asset.json.is_object() && asset.json.size() == 1;
  std::string name = one ? asset.json.begin().key() : "";
  const Type* type = Type::Find(name);
  // The class must derive from DataAsset. A component's name is known to Type as well, but is
  // refused here.
  auto* data = type && type->Is(TypeOf<DataAsset>()) ? type->New<DataAsset>() : nullptr;
  if (!data) {
    asset.error = one ? "there is no data class " + name : "it must hold one class with its fields";
    return nullptr;
  }
  JsonFields fields(*asset.json.begin(), entry.name, [&](auto& used, auto& type) { return Find(bundle, used, type, prepared); });
  // For a strict class a wrong field goes into the asset's error and so refuses the whole asset.
  // For others the object is still given, with that field left as it was.
  if (data->Strict()) fields.KeepError(asset.error);
  fields.Read(*data);
  // The object's own check runs only if its fields were in order; a text that it returns refuses
  // it.
  if (asset.error.empty()) asset.error = data->Loaded();
  if (asset.error.empty()) return data;
  // The bundle doesn't know this object yet, so nobody else would end it.
  DestroyNow(data);
  return nullptr;
}

}  // namespace host
