/*
 * Lists the servers that LoginMod holds, filtered by a tab and a search text, and enters one of
 * them. A change of tab or text rebuilds shown_, and the tile list then asks ShowServer to fill
 * each row from it. A tap on a row leads through a question to LoginMod::Enter, while the button
 * and the countdown enter the recommended server without asking. The countdown runs at most once
 * for each time LoginMod sets its flag, and a press or a scroll stops it.
 */
#include "sample/hotfix/login/ServerListUI.h"

#include <algorithm>

#include "engine/core/facade/Common.h"
#include "facade/UI.h"
#include "host/base/Strings.h"
#include "host/window/Input.h"
#include "localization/Lang.h"
#include "sample/hotfix/login/ConfirmUI.h"
#include "sample/hotfix/login/LoginMod.h"
#include "sample/hotfix/settings/SettingsMod.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/facade/UI.h"

using namespace VlkGame;

namespace SlgGame::Hotfix {
namespace {

constexpr double CountDownSeconds = 5;
// By ServerState.
const host::Color kDots[] = {{0.36f, 0.76f, 0.5f, 1}, {0.94f, 0.75f, 0.38f, 1}, {0.85f, 0.4f, 0.36f, 1}};
// Language keys, in the order of ServerState like the colours above. A new state needs an entry in
// both.
constexpr const char* kStates[] = {"server_smooth", "server_busy", "server_full"};

struct ServerItem : GameTileItem {
  void Controllers(UIControllerList& ui) override {
    ui("Dot", dot);
    ui("Name", name);
    ui("State", state);
    ui("Players", players);
    ui("Own", own);
  }
  Ptr<GameImage> dot;
  Ptr<GameLabel> name, state, players, own;
  const ServerInfo* server = nullptr;
};

}  // namespace

REGISTER_UI(LoginMod::ServerListName, ServerListUI);

void ServerListUI::Controllers(UIControllerList& ui) {
  ui("Top:Count", count_);
  ui("Top:Search", search_);
  // Tab0 to Tab3 follow the order of the enum Group, since the index of a tab is used as its
  // group.
  for (int i = 0; i < Groups; ++i) ui("Tabs:Tab" + std::to_string(i), tabs_[i], {this, &ServerListUI::SelectGroup});
  ui("List:Content", list_);
  ui("None", none_);
  ui("Menu", menu_, {this, [this](GameObject*) { ShowFrameByPanel(ShowcaseMod::MenuName); }});
  ui("Settings", settings_, [](GameObject*) { SettingsMod::Open(); });
  ui("Bottom:Name", recommended_);
  ui("Bottom:Hint", hint_);
  ui("Bottom:Badge", badge_);
  ui("Bottom:Badge:CountDown", countDown_);
  ui("Bottom:Enter", enter_, {this, [this](GameObject*) { EnterRecommended(); }});
}

void ServerListUI::OnInit() {
  UILogicBase::OnInit();
  UpdateInterval = 0;  // a press shows for one frame
  search_->AddChangeCallBack({this, [this](const std::string&) { ShowServers(); }});
  list_->onUpdateItem = {this, &ServerListUI::ShowServer};
  // A taller window has room for more rows, once its canvas has followed.
  SlgGame::Facade::UI::OnScrrenInfoChange += {this, [this](int, int, host::ScreenOrientation) {
                                                VlkGame::Facade::Common::External::NextFrameOnce({this, &ServerListUI::FillList});
                                              }};
  // The end of the countdown takes the same way as the Enter button.
  countDown_->EndCall = {this, &ServerListUI::EnterRecommended};
}

void ServerListUI::OnShow(const std::any& param) {
  UILogicBase::OnShow(param);
  const ServerInfo* server = RecommendedServer(LoginMod::Inst().Servers());
  recommended_->Text(server ? server->name : "");
  ShowGroup(group_);
  // The flag is read and cleared in one step, so the next showing waits for a choice. With no
  // server the test ends before the exchange, and the flag stays set.
  if (!server || !std::exchange(LoginMod::Inst().entersByItself, false)) return StopCountDown();
  hint_->SetLanguageKey("server_enters");
  badge_->Visible(true);
  countDown_->StartRun(CountDownSeconds, ECountDownOpt::SecondValid_Only);
}

void ServerListUI::OnHide() {
  // A countdown left running could still enter a server from a hidden screen.
  StopCountDown();
  UILogicBase::OnHide();
}

// Who touches anything chooses for himself.
void ServerListUI::Update() {
  UILogicBase::Update();
  // Polled each frame instead of hooked to the controls, so a press on empty ground counts too.
  if (host::Input::MouseButtonDown(0) || host::Input::ScrollDelta() != host::Vec2(0)) StopCountDown();
}

// Also sets the resting look of the bottom bar, so OnShow calls it even when no countdown has run.
void ServerListUI::StopCountDown() {
  countDown_->Stop();
  badge_->Visible(false);
  hint_->SetLanguageKey("server_recommended");
}

bool ServerListUI::Has(int group, const ServerInfo& server) const {
  switch (group) {
    case Open: return server.state != ServerState::Full;
    case Own: return server.ownLevel > 0;
    case Full: return server.state == ServerState::Full;
    default: return true;
  }
}

void ServerListUI::SelectGroup(GameObject* tab) {
  // Compares game objects, because the callback gets the object and not the button. The distance
  // from the start of tabs_ is the group: the third tab gives 2, which is Full.
  ShowGroup(int(std::ranges::find(tabs_, tab, [](auto& one) { return one->gameObject.get(); }) - tabs_));
}

void ServerListUI::ShowGroup(int group) {
  group_ = group;
  for (int i = 0; i < Groups; ++i) FindChild(tabs_[i]->gameObject, "Selected")->SetActive(i == group);
  ShowServers();
}

// Rebuilds shown_ from the whole list each time, so a shorter search text brings servers back.
void ServerListUI::ShowServers() {
  std::string part = host::Lower(search_->Text());
  shown_.clear();
  // Both sides are in lower case, so "raven" finds "S12 Ravenhold". An empty search is found at
  // position 0 of every name and hides nothing.
  for (const ServerInfo& server : LoginMod::Inst().Servers())
    if (Has(group_, server) && host::Lower(server.name).find(part) != std::string::npos) shown_.push_back(&server);
  count_->SetLanguageParams("server_count", shown_.size());
  none_->Visible(shown_.empty());
  FillList();
  // Another selection starts at its top. A resized window calls FillList alone and so doesn't ask
  // for this jump.
  list_->ScrollToIndex(0);
}

void ServerListUI::FillList() { list_->EnsureSize<ServerItem>(int(shown_.size())); }

// Called by the list for a row that needs content; index counts in shown_, not in LoginMod's
// servers.
void ServerListUI::ShowServer(GameObject* node, int index) {
  auto item = list_->GetComponentByObjectRecursion<ServerItem>(node);
  const ServerInfo& server = *shown_[size_t(index)];
  // Rows are used again for other servers. Only a row that had none yet gets the click callback,
  // otherwise one tap would ask several times.
  if (!std::exchange(item->server, &server)) item->AddClickCallBack({this, &ServerListUI::Ask});
  item->dot->Color(kDots[int(server.state)]);
  item->name->Text(server.name);
  item->state->SetLanguageKey(kStates[int(server.state)]);
  item->players->Text(std::to_string(server.players));
  item->own->Text(server.ownLevel > 0 ? std::to_string(server.ownLevel) : "–");
}

void ServerListUI::Ask(GameObject* node) {
  // Read from the row at the time of the tap, so it is the server that the row shows now.
  const ServerInfo* server = list_->GetComponentByObjectRecursion<ServerItem>(node)->server;
  const char* text = server->state == ServerState::Full ? "server_confirm_full" : "server_confirm_players";
  // The answer comes later and holds only a pointer, so LoginMod's list must stay unchanged while
  // the question is open.
  Question{.title = Lang::Get("server_confirm", server->name),
           .text = Lang::Get(text, server->players),
           .yes = Lang::Get("server_enter"),
           .agreed = [server] { LoginMod::Inst().Enter(*server); }}
      .Ask();
}

// Ranks the servers afresh instead of keeping the choice from OnShow; an empty list does nothing.
void ServerListUI::EnterRecommended() {
  if (const ServerInfo* server = RecommendedServer(LoginMod::Inst().Servers())) LoginMod::Inst().Enter(*server);
}

}  // namespace SlgGame::Hotfix
