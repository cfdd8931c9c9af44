#pragma once
#include <initializer_list>

#include "host/base/Format.h"
#include "ui/framework/controls/GameTextComponent.h"

namespace VkGUI {
class AdvancedText;
class Gradient;
}  // namespace VkGUI

namespace VlkGame {

// A text that can come from the texts of the player's language, and then follows when that changes.
class GameLabel : public GameTextComponent {
 public:
  // By its key. Arguments fill the text's placeholders; they stay for later keys.
  GameLabel& SetLanguageKey(std::string_view key);
  template <class... Args>
  GameLabel& SetLanguageParams(std::string_view key, const Args&... args) {
    if (key.empty()) return *this;
    KeepArguments({host::FormatArg(args)...});
    return SetLanguageKey(key);
  }
  void UpdateText();  // shows the key's text anew, also after another one
  bool ShowsKey() const { return showsKey_; }

  using GameTextComponent::Text;
  void Text(std::string_view text) override;
  void SetLimit(int textCount);

 protected:
  bool showsKey_ = false;

 private:
  void KeepArguments(std::initializer_list<host::FormatArg> arguments);

  std::string key_;
  std::vector<host::FormatArg> arguments_;
  std::vector<std::string> words_;  // those of the arguments that are texts
};

// With an outline and a run from one colour into another.
class GameColorLabel : public GameLabel {
 public:
  virtual bool IsOutline() const { return outline; }
  virtual host::Color OutlineColor() const;
  virtual void OutlineColor(const host::Color& color);
  virtual host::Color TopColor() const;
  virtual void TopColor(const host::Color& color);
  virtual host::Color BottomColor() const;
  virtual void BottomColor(const host::Color& color);
  void OnInit() override;

 protected:
  Ref<host::Outline> outline;
  Ref<VkGUI::Gradient> gradient;
};

// With links and pictures among the words.
class GameRichText : public GameLabel {
 public:
  bool autoResize = false;  // for the owner
  int maxWidth = 100;

  std::string Text() const override;
  void Text(std::string_view text) override;
  Action<const std::string&> OnClickAction() const;  // hears of a link by its target
  void OnClickAction(const Action<const std::string&>& action);
  bool IgnoreVertexCache() const;
  void IgnoreVertexCache(bool ignore);
  void OnInit() override;

 private:
  Ref<VkGUI::AdvancedText> adLabel_;
};

}  // namespace VlkGame
