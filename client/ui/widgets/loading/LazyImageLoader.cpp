/*
 * Loads pictures, textures and fonts by name for the plain components on an object, and gives them
 * back. CheckResource finds the targets that show nothing of their own and starts a load for each;
 * the answer comes to an OnGet method, which takes it through Accept and puts it on the target.
 * Each kind of asset has one load info with its name, state and result, but image and sprite
 * renderer share one. An asset goes back under its stored name, so it has to be released before
 * that name changes.
 */
#include "ui/widgets/loading/LazyImageLoader.h"

#include "host/objects/Copies.h"
#include "resources/IResourceManager.h"

using host::Object;
using host::Sprite;

namespace VkGUI {

REGISTER(LazyImageLoader);

// None may count as under way before it is asked for, since CheckResource and the Load methods
// pass over an info that is loading.
LazyImageLoader::LazyImageLoader() {
  sprite_.Stop();
  pressed_.Stop();
  raw_.Stop();
  imageFont_.Stop();
  font_.Stop();
}

void LazyImageLoader::FindTargets() {
  // The search runs once, so a component that is added to the object later is not picked up. A
  // target that was set beforehand stays.
  if (std::exchange(targetsFound_, true)) return;
  auto find = [&]<class T>(Ref<T>& target) { target = target ? target.get() : GetComponent<T>(); };
  find(Image);
  find(SpriteRenderer);
  find(RawImage);
  find(AdvancedText);
  find(Text);
  find(AnimatedImage);
  find(Button);
}

// What it still holds has been lost with a scene, or was of the wrong kind.
template <class Asset>
void LazyImageLoader::Load(auto& info, void (LazyImageLoader::*got)(const std::string&, Asset*)) {
  info.Release();
  if (info.name.empty()) return;
  info.Begin();
  info.template Request<Asset>({this, got}, Velkin::Resources::LoadPriority::Prior, SyncLoad);
  // Request leaves dirty set when there is no hook to ask. Without the Stop the info would look as
  // if it were loading, and would not be asked for again.
  if (info.dirty) info.Stop();
}

// One that failed out of sight is free again, and asked for once the loader is enabled.
bool LazyImageLoader::Accept(auto& info, const std::string& name, Object* asset) {
  bool accepted = info.Accept(*this, name, asset);
  if (info.dirty) info.Stop();
  return accepted;
}

void LazyImageLoader::CheckResource() {
  FindTargets();
  if (!CanLoad()) return;
  // A target counts as empty if it has no sprite, one without a texture, or the placeholder. Any
  // other picture is left alone, also one that was set by hand.
  if (Image && !sprite_.name.empty() && !IsPicture(Image->Sprite())) LoadSprite();
  if (SpriteRenderer && !sprite_.name.empty() && !IsPicture(SpriteRenderer->Sprite())) LoadSpriteRenderer();
  const bool isBlank = RawImage && (!RawImage->Texture() || RawImage->Texture() == DefaultTexture());
  if (isBlank && !raw_.name.empty() && !raw_.loading) {
    RawImageName(Choose(SpriteNameArray, raw_.name));
    LoadRawImage();
  }
  // No test for an empty name is needed here, as Load returns before it asks for one.
  if (AdvancedText && !imageFont_.loading && !AdvancedText->ImageFont()) Load(imageFont_, &LazyImageLoader::OnGetImageFont);
  if (Text && !font_.loading && !Text->Font()) Load(font_, &LazyImageLoader::OnGetFont);
  // One frame that is still loading holds back the whole round.
  if (AnimatedImage && std::ranges::none_of(frames_, &Frame::loading)) LoadAnimatedImage();
  if (Button && !pressed_.loading && !Button->Sprites().pressed) Load(pressed_, &LazyImageLoader::OnGetPressSprite);
}

// A request that is under way goes on, and its answer asks for the name that holds by then.
void LazyImageLoader::SpriteName(const std::string& name) {
  if (name == sprite_.name) return;
  // Neither call stops a load that is under way, as both give back only what is loaded. If "a" is
  // loading and the name becomes "b", the answer for "a" is refused and given back, and
  // OnGetSprite then asks for "b".
  ReleaseSprite();
  ReleaseSpriteRenderer();
  sprite_.name = name;
}

void LazyImageLoader::LoadSpriteFor(auto* target) {
  if (sprite_.loading || sprite_.name.empty()) return;
  // The other target may have loaded it already; then the same sprite is shown without a second
  // request.
  if (IsPicture(sprite_.result)) return target ? target->Sprite(sprite_.result) : void();
  // The placeholder has to come first: a synchronous load calls OnGetSprite before Load returns,
  // and the placeholder would then cover the picture.
  if (target) target->Sprite(DefaultSprite());
  Load(sprite_, &LazyImageLoader::OnGetSprite);
}
void LazyImageLoader::LoadSprite() {
  FindTargets();
  LoadSpriteFor(Image.get());
}
void LazyImageLoader::LoadSpriteRenderer() {
  FindTargets();
  // A sprite whose texture is gone is taken off first, and destroyed if the game made it itself.
  if (SpriteRenderer && SpriteRenderer->Sprite() && !SpriteRenderer->Sprite()->Texture()) ReleaseSpriteRenderer();
  LoadSpriteFor(SpriteRenderer.get());
}

void LazyImageLoader::OnGetSprite(const std::string& name, Sprite* sprite) {
  if (!Accept(sprite_, name, sprite)) return sprite_.loading ? Load(sprite_, &LazyImageLoader::OnGetSprite) : void();
  if (Image) Image->Sprite(sprite);
  if (SpriteRenderer) SpriteRenderer->Sprite(sprite);
  ActivateMask();
}

// The two targets share one request, which goes back with the last of them.
void LazyImageLoader::ReleaseSpriteOf(auto* target) {
  // Without a name the target's sprite isn't from here, and stays.
  Sprite* shown = target && !sprite_.name.empty() ? target->Sprite() : nullptr;
  if (shown && shown != DefaultSprite()) {
    target->Sprite(nullptr);
    if (shown->Name() == CreatedSpriteName && !shown->Texture()) host::DestroyNow(shown);
  }
  auto shows = [&](const auto& one) { return one && sprite_.result && one->Sprite() == sprite_.result; };
  // If both show the result, releasing the image's leaves the reference in place, and releasing
  // the renderer's then gives it back.
  if (sprite_.loaded && !shows(Image) && !shows(SpriteRenderer)) sprite_.Release();
}
void LazyImageLoader::ReleaseSprite() { ReleaseSpriteOf(Image.get()); }
void LazyImageLoader::ReleaseSpriteRenderer() { ReleaseSpriteOf(SpriteRenderer.get()); }

void LazyImageLoader::RawImageName(const std::string& name) {
  if (name == raw_.name) return;
  ReleaseRawImage();
  raw_.name = name;
}

void LazyImageLoader::LoadRawImage() {
  FindTargets();
  if (raw_.loading || raw_.name.empty()) return;
  if (RawImage) RawImage->Texture(raw_.result ? raw_.result.get() : DefaultTexture());
  if (!raw_.result) Load(raw_, &LazyImageLoader::OnGetRawImage);
}

void LazyImageLoader::OnGetRawImage(const std::string& name, Object* asset) {
  // Disabling releases only a texture that has arrived. One that comes afterwards is refused here,
  // so that its reference goes back at once.
  if (!Enabled()) raw_.Stop();
  if (!Accept(raw_, name, asset)) return raw_.loading ? Load(raw_, &LazyImageLoader::OnGetRawImage) : void();
  // Accept also says yes to an asset of the wrong kind, so the result is tested as well.
  if (RawImage && raw_.result) {
    RawImage->Texture(raw_.result);
    if (DynSize) RawImage->SetNativeSize();
  }
  ActivateMask();
}

void LazyImageLoader::ReleaseRawImage() {
  if (RawImage && !raw_.name.empty() && RawImage->Texture() && RawImage->Texture() != DefaultTexture()) RawImage->Texture(nullptr);
  if (raw_.loaded) raw_.Release();
}

void LazyImageLoader::ImageFontName(const std::string& name) {
  if (name == imageFont_.name) return;
  // Unlike a sprite's, this release doesn't wait for a load under way. A late answer for the old
  // name is refused, and OnGetImageFont doesn't ask for the new one.
  ReleaseImageFont();
  imageFont_.name = name;
}

void LazyImageLoader::OnGetImageFont(const std::string& name, Object* asset) {
  if (!Accept(imageFont_, name, asset)) return;
  auto* font = imageFont_.result ? imageFont_.result->GetComponent<ImageFont>() : nullptr;
  if (font && AdvancedText) AdvancedText->ImageFont(font);
  ActivateMask();
}

void LazyImageLoader::ReleaseImageFont() {
  if (AdvancedText && !imageFont_.name.empty() && AdvancedText->ImageFont()) AdvancedText->ImageFont(nullptr);
  imageFont_.Release();
}

void LazyImageLoader::FontName(const std::string& name) {
  if (name == font_.name) return;
  ReleaseFont();
  font_.name = name;
}

void LazyImageLoader::OnGetFont(const std::string& name, Object* asset) {
  if (!Accept(font_, name, asset)) return;
  if (font_.result && Text) Text->Font(font_.result);
  ActivateMask();
}

void LazyImageLoader::ReleaseFont() {
  if (Text && !font_.name.empty()) Text->Font(nullptr);
  font_.Release();
}

void LazyImageLoader::AnimatedImageNames(std::vector<std::string> names) {
  ReleaseAnimatedImage();
  animImgNames_ = std::move(names);
}

void LazyImageLoader::LoadAnimatedImage() {
  auto& slots = AnimatedImage->Sprites();
  slots.resize(std::max(slots.size(), animImgNames_.size()));
  for (size_t slot = 0; slot < animImgNames_.size(); ++slot) {
    const std::string& name = animImgNames_[slot];
    // Answers are matched by name and a frame has one slot, so only the last place of a repeated
    // name is filled: of a, b, a, these are slots 1 and 2.
    bool comesAgain = std::find(animImgNames_.begin() + long(slot) + 1, animImgNames_.end(), name) != animImgNames_.end();
    if (slots[slot] || name.empty() || comesAgain) continue;
    AnimatedImage->Sprite(DefaultSprite());
    auto known = std::ranges::find(frames_, name, &Frame::name);
    Frame& frame = known != frames_.end() ? *known : frames_.emplace_back();
    // Name and slot must be set before the load, as a synchronous answer looks for them at once.
    frame.name = name;
    frame.slot = slot;
    Load(frame, &LazyImageLoader::OnGetAnimSprite);
  }
}

void LazyImageLoader::OnGetAnimSprite(const std::string& name, Sprite* sprite) {
  Frame unwanted;
  unwanted.Stop();
  auto known = std::ranges::find(frames_, name, &Frame::name);
  Frame& frame = known != frames_.end() ? *known : unwanted;
  // The list may have become shorter while the sprite was loading.
  if (Accept(frame, name, sprite) && AnimatedImage && frame.slot < AnimatedImage->Sprites().size())
    AnimatedImage->Sprites()[frame.slot] = sprite;
}

void LazyImageLoader::ReleaseAnimatedImage() {
  // The list is emptied first, so that a late answer finds no frame. Only slots that belong to a
  // frame are cleared.
  for (Frame& frame : std::exchange(frames_, {})) {
    if (AnimatedImage && frame.slot < AnimatedImage->Sprites().size()) AnimatedImage->Sprites()[frame.slot] = nullptr;
    frame.Release();
  }
}

void LazyImageLoader::ButtonPressedName(const std::string& name) {
  if (name == pressed_.name) return;
  ReleaseButtonPress();
  pressed_.name = name;
}

void LazyImageLoader::PressedSprite(Sprite* sprite) {
  if (!Button) return;
  // The whole state is read and written back, so the button's other sprites stay as they are.
  host::SpriteState sprites = Button->Sprites();
  sprites.pressed = sprite;
  Button->Sprites(sprites);
}

void LazyImageLoader::OnGetPressSprite(const std::string& name, Sprite* sprite) {
  if (!Accept(pressed_, name, sprite)) return;
  PressedSprite(sprite);
  ActivateMask();
}

void LazyImageLoader::ReleaseButtonPress() {
  if (!pressed_.name.empty()) PressedSprite(nullptr);
  pressed_.Release();
}

void LazyImageLoader::OnEnable() {
  SyncLoad |= gameObject()->Tag() == "SyncLoad";
  CheckResource();
  Join();
}

void LazyImageLoader::OnDisable() {
  Leave();
  // The sprite renderer keeps its picture. If it shows the same sprite as the image, the reference
  // stays until both have let go.
  ReleaseRawImage();
  ReleaseSprite();
}

// Also one that never woke may hold something.
void LazyImageLoader::OnDestroyed() {
  ReleaseSprite();
  ReleaseSpriteRenderer();
  ReleaseRawImage();
  ReleaseImageFont();
  ReleaseFont();
  ReleaseAnimatedImage();
  ReleaseButtonPress();
  Component::OnDestroyed();
}

// The copy loads its own: what it shows goes back with this one.
void LazyImageLoader::OnCopied(const host::Copies& copies) {
  LazyImageLoader& copy = *copies.Of(this);
  // Only what this one has loaded is taken off the copy; a picture that was set by hand stays on
  // both.
  if (sprite_.loaded) {
    copy.ReleaseSprite();
    copy.ReleaseSpriteRenderer();
  }
  if (raw_.loaded) copy.ReleaseRawImage();
  if (imageFont_.loaded) copy.ReleaseImageFont();
  if (font_.loaded) copy.ReleaseFont();
  if (pressed_.loaded) copy.ReleaseButtonPress();
  for (const Frame& frame : frames_)
    if (frame.loaded && copy.AnimatedImage && frame.slot < copy.AnimatedImage->Sprites().size())
      copy.AnimatedImage->Sprites()[frame.slot] = nullptr;
}

// Whoever left the old scene may have dropped the requests that were under way.
void LazyImageLoader::OnSceneLoaded() {
  // A dropped request would otherwise count as loading for good. If the old answer does come after
  // all, the first of the two is taken and the second given back.
  sprite_.Stop();
  pressed_.Stop();
  raw_.Stop();
  imageFont_.Stop();
  font_.Stop();
  for (Frame& frame : frames_) frame.Stop();
  CheckResource();
}

void LazyImageLoader::Fields(host::FieldList& f) {
  f("image", Image);
  f("spriteRenderer", SpriteRenderer);
  f("rawImage", RawImage);
  f("advancedText", AdvancedText);
  f("text", Text);
  f("animatedImage", AnimatedImage);
  f("button", Button);
  f("spriteName", sprite_.name);
  f("rawImageName", raw_.name);
  f("imageFontName", imageFont_.name);
  f("fontName", font_.name);
  f("animatedImageNames", animImgNames_);
  f("buttonPressedName", pressed_.name);
  f("spriteNameArray", SpriteNameArray);
  f("useThumb", useThumb);
  f("thumbName", thumbName);
  f("dynSize", DynSize);
  f("syncLoad", SyncLoad);
}

}  // namespace VkGUI
