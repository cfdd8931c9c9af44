/*
 * Fills the debug overlay's two texts from the device, the camera, the map scene and optional
 * callbacks. OnInit finds the controls and asks for a call in every frame; Update adds up frame
 * times and, after at least 0.3 seconds, rebuilds both strings and sets them. AppendInfo and
 * AppendView add to the shared stringBuilder in turn, so their pieces bring their own leading
 * spaces or line breaks.
 */
#include "diagnostics/debug/UIDebugFPSLogic.h"

#include "app/GameMain.h"
#include "diagnostics/debug/DebugMod.h"
#include "engine/core/VlkRoot.h"
#include "facade/ZDebug.h"
#include "game/GameState.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/device/Screen.h"
#include "host/draw/pipeline/PipelineAsset.h"
#include "render/quality/QualityMod.h"
#include "resources/GameConfig.h"
#include "ui/framework/UILogicFact.h"
#include "ui/framework/facade/UI.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/nodes/Cells.h"
#include "worldmap/view/ActiveMap.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/CameraLodComponent.h"
#include "worldmap/view/camera/SlgCamera.h"

namespace Map = Velkin::BigSceneFx;

namespace SlgGame {

REGISTER_UI(DebugMod::UIFPSPrefab, UIDebugFPSLogic);

namespace {

std::string ViewText(const host::Vec3& position, float distance) {
  return Format(" ViewPos: ({0:F2}, {1:F2}, {2:F2}) ViewDist: {3:F2}", position.x, position.y, position.z, distance);
}

}  // namespace

Func<std::string, const host::Vec3&> UIDebugFPSLogic::WorldPosToInHomeGirdInfo;
Func<std::string> UIDebugFPSLogic::GetDebugDownloadInfo;
bool UIDebugFPSLogic::HideText = false;

void UIDebugFPSLogic::OnInit() {
  UILogicBase::OnInit();
  textFPS = Make<VlkGame::GameTextComponent>("Text");
  btnOpenGMTool = Make<VlkGame::GameButton>("GMTool");
  _btnTxtGM = Make<VlkGame::GameTextComponent>("GMTool:BtnTxtGM");
  // Update uses both texts without a null check, so this returns before per-frame updates are
  // requested.
  if (!textFPS || !btnOpenGMTool || !_btnTxtGM) return;  // the log names what the template lacks
  textFPS->Text("");
  textFPS->FontSize(20);
  NeedUpdateByFrame = true;
  UpdateInterval = 0;  // Update adds up the time of every frame
  btnOpenGMTool->Widget()->SizeDelta({150, 70});
  btnOpenGMTool->AddClickCallBack({this, [this](GameObject*) { OnClickGMTool(); }});
  _btnTxtGM->FontSize(16);
}

void UIDebugFPSLogic::OnClickGMTool() {
  // A click while the screen is already visible does nothing.
  if (!VlkGame::Facade::UI::IsVisible(DebugMod::UIDebugPrefab)) VlkGame::Facade::UI::ShowUI(DebugMod::UIDebugPrefab);
}

void UIDebugFPSLogic::Update() {
  UILogicBase::Update();
  // The sum starts again from 0 without carrying the excess over: frames of 0.125 seconds refresh
  // on every third, at 0.375.
  if ((updateTime += host::Clock::DeltaTime()) < 0.3f) return;
  updateTime = 0;
  stringBuilder.clear();
  gmStringBuilder.clear();
  // Both strings are already empty here, so with HideText set the calls below clear the texts.
  if (!HideText) {
    // May be null; then the short form is shown, with 0 for both pings.
    const DebugMod* debug = DebugMod::Inst();
    AppendInfo(debug && debug->FullDebugShow());
    gmStringBuilder += Format("GM Ping: {0}  {1}\nFPS: {2} \nRT:{3:F2} SR:{4:F2}", debug ? debug->DelayMS : 0,
                              debug ? debug->ClientDelayMS : 0, GameMain::Inst() ? GameMain::Inst()->FPS() : 0,
                              host::PipelineAsset::Current().renderScale, QualityMod::Inst().ResolutionScale);
  }
  textFPS->Text(stringBuilder);
  _btnTxtGM->Text(gmStringBuilder);
}

void UIDebugFPSLogic::AppendInfo(bool full) {
  auto append = [&](const char* title, const std::string& text) {
    // Leaves out the title too when there is no text to follow it.
    if (!text.empty()) stringBuilder.append(title).append(text);
  };
  const host::Device& device = host::Device::Current();
  if (full) stringBuilder += Format(" GPU: {0} Device: {1} CPU: {2}\n", device.graphicsName, device.model, device.processor);
  // The view belongs to the short form as well; versions and screen size need the full one.
  if (Map::ActiveSlgCamera()) AppendView();
  if (Map::ActiveSlgCamera() && full) {
    append(" ClientVersion: ", GameConfig::CLIENT_CODEVERSION);
    append(" ServerVersion: ", GameConfig::SERVER_CODEVERSION);
    stringBuilder += Format(" {0}x{1}", host::Screen::Width(), host::Screen::Height());
  }
  if (full && Facade::ZDebug::GetNoviceGuideLogString) append("\r\n NoviceGuide: ", Facade::ZDebug::GetNoviceGuideLogString(false));
  if (GetDebugDownloadInfo) append("\r\n DownInfo: ", GetDebugDownloadInfo());
}

void UIDebugFPSLogic::AppendView() {
  auto* control = Map::ActiveSlgCamera()->GetComponent<Map::CameraControlComponent>();
  Map::Scene* scene = Map::ActiveScene();
  if (!control || !control->Enable() || !Map::ActiveSlgCamera()->GetComponent<Map::CameraLodComponent>() || !scene) return;
  // At home the position comes straight from the camera's control; on the map it comes from the
  // scene's currentKnow, together with the LOD values.
  if (GameState::HomeState() == EHomeState::InHome) {
    stringBuilder += ViewText(control->ViewPos(), control->ViewDist());
    if (WorldPosToInHomeGirdInfo) stringBuilder += "\n " + WorldPosToInHomeGirdInfo(control->ViewPos());
    return;
  }
  const auto& know = scene->currentKnow;
  stringBuilder += Format(" LOD: {0} VL:{1}{2} VisibleCell: {3}", know.CurrentLod, know.CurrentViewLod,
                          ViewText(know.ViewPos, know.ViewDist), Map::SCellCulling::VisibleMinCellCount);
}

}  // namespace SlgGame
