/*
 * Shows the filtered log and turns the tools of GmMod and the batches of an asset into buttons.
 * The buttons are made once in OnInit; after that Update only rewrites the log's text from the
 * three kind switches and the filter. The tools' state lives in GmMod, so closing this screen
 * doesn't switch them off.
 */
#include "diagnostics/debug/DebugMod.h"
#include "diagnostics/debug/PreEditGMBatch.h"
#include "facade/ZDebug.h"
#include "resources/TheResources.h"
#include "sample/hotfix/debug/GmMod.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/controls/GameInputField.h"
#include "ui/framework/lists/GameUIContainer.h"

using namespace VlkGame;

namespace SlgGame::Hotfix {
namespace {

// The newest lines of the log, the tools and the batches.
class GmUI : public UILogicBase {
 public:
  void OnInit() override {
    UILogicBase::OnInit();
    SetCloseBtnID("Box:Close");
    NeedUpdateByFrame = true;
    UpdateInterval = 0.25f;
    for (const GmMod::Tool& tool : GmMod::Tools()) AddButton(*tools_, tool.title, {this, [&tool] { (GmMod::Inst().*tool.use)(); }});
    // The asset fetched here is held until Dispose, which releases it once. Each button keeps its
    // own reference to its batch.
    for (Ref<PreEditGMBatch> batch : Resources().GetAssetSync<PreEditGMBatchDatas>(kBatches)->gmBatchList)
      AddButton(*batches_, batch->name, {this, [batch] { GmMod::Run(*batch); }});
  }

  void Update() override {
    constexpr int kMostLetters = 3'000;
    UILogicBase::Update();
    // Read anew each time, so a changed switch or filter takes effect at the next update without a
    // handler for it.
    log_->Text(SlgGame::Facade::ZDebug::GetLogString(shows_[0], shows_[1], shows_[2], kMostLetters, true, filter_->Text()));
  }

  void Dispose() override {
    Resources().ReleaseAsset(kBatches);
    UILogicBase::Dispose();
  }

 protected:
  void Controllers(UIControllerList& ui) override {
    ui("Box:Log:Text", log_);
    ui("Box:Filter", filter_);
    ui("Box:Tools", tools_);
    ui("Box:Batches", batches_);
    // The order of the paths must match the order in which Update passes shows_ on: logs,
    // warnings, errors. The handler copies kind, since the loop goes on counting.
    for (size_t kind = 0; const char* path : {"Box:Logs", "Box:Warnings", "Box:Errors"}) {
      ui(path, kinds_[kind], {this, [this, kind](GameObject* button) {
                                shows_[kind] = !shows_[kind];
                                button->GetComponent<host::Graphic>()->Color(shows_[kind] ? kOn : kOff);
                              }});
      ++kind;
    }
  }

 private:
  static constexpr char kBatches[] = "GMBatches.asset";
  static constexpr host::Color kOn{0.25f, 0.56f, 0.35f, 1}, kOff{0.23f, 0.3f, 0.42f, 1};
  static Velkin::Resources::IResourceManager& Resources() { return *Velkin::Resources::TheResources(); }

  Ptr<GameLabel> log_;
  Ptr<GameInputField> filter_;
  Ptr<GameUIContainer> tools_, batches_;
  std::array<Ptr<GameButton>, 3> kinds_;
  std::array<bool, 3> shows_{true, true, true};
};
REGISTER_UI(DebugMod::UIDebugPrefab, GmUI);

}  // namespace
}  // namespace SlgGame::Hotfix
