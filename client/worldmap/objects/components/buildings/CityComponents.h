/*
 * Holds the state of places that alliances fight over, and reports changes as bits.
 * CityInfoComponent has the shared state and control fields; OccupiedCity is a template laid over
 * a base to add a lasting holder, so the famous city and the royal city share it although their
 * bases differ. Setters go through Info or Store, and a refresh can then pass the collected bits
 * on. The LoadData methods call those same setters, so a record and a single assignment report
 * alike.
 */
#pragma once
// What is fought over in a famous city, the royal city and its towers. Times are the server's, in seconds.
#include <string>
#include <vector>

#include "protocol/worldmap/MessageBase.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"
#include "worldmap/objects/model/eRelationType.h"

namespace SlgGame {

namespace Message {
// Forward declarations are enough here because the lists hold pointers; code that reads the
// entries has to include the message headers.
class DFamousCityDeclare;
class DFamousCityScoreRank;
class HMarchGarrison;
class MapObjectFamousCity;
class MapObjectRoyalCity;
class MapObjectRoyalCityTower;
}  // namespace Message

// What all three have: a state, a phase within it, and who is in control.
class CityInfoComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int32_t State() const { return _state; }  // -1 until the server has told one
  void State(int32_t state);
  // The state before the latest change, -1 if there was none since the start or the last Clear.
  int32_t LastState() const { return _lastState; }
  int32_t StateEndTime() const { return _stateEndTime; }
  void StateEndTime(int32_t time) { Info(_stateEndTime, time); }
  int32_t SubState() const { return _subState; }
  // Also raises FamousCitySubStateChanged and calls OnSubStateLeft with the old phase when the
  // value is taken.
  void SubState(int32_t subState);
  int32_t SubStateEndTime() const { return _subStateEndTime; }
  void SubStateEndTime(int32_t time) { Info(_subStateEndTime, time); }
  int64_t ControlId() const { return _controlId; }
  void ControlId(int64_t allianceId) { Info(_controlId, allianceId); }
  int32_t ControlTime() const { return _controlTime; }  // since when
  void ControlTime(int32_t time) { Info(_controlTime, time); }
  const std::string& ControlNick() const { return _controlNick; }
  void ControlNick(std::string_view nick) { Info(_controlNick, nick); }
  bool OpenProtect() const { return _openProtect; }
  void OpenProtect(bool open) { Info(_openProtect, open); }

  void Clear() override;

 protected:
  // Gives the fields one common bit, so a listener learns that something about the city changed
  // but not which field. The result is that of Store, on which State relies to keep the former
  // state.
  template <class T, class Value>
  bool Info(T& field, const Value& value) {
    return Store(field, value, Bit::FamousCityInfoChanged);
  }
  template <class Record>
  void LoadStates(const Record& record);
  // Called after the new phase is stored, with the old one as argument; SubState() already returns
  // the new one by then.
  virtual void OnSubStateLeft(int32_t /*subState*/) {}

 private:
  // State starts at -1 so that even a first state of 0 differs from it. The phase starts at 0, so
  // a first phase of 0 is no change.
  int32_t _state = -1, _lastState = -1, _stateEndTime = 0, _subState = 0, _subStateEndTime = 0, _controlTime = 0;
  int64_t _controlId = 0;
  std::string _controlNick;
  bool _openProtect = false;
};

// One that an alliance can hold beyond the fight.
template <class Base>
class OccupiedCity : public Base {
 public:
  using Base::Base;

  int64_t OccupyId() const { return _occupyId; }
  // Base depends on the template's parameter, so Info has to be reached through this-> to be
  // found.
  void OccupyId(int64_t allianceId) { this->Info(_occupyId, allianceId); }
  const std::string& OccupyName() const { return _occupyName; }
  void OccupyName(std::string_view name) { this->Info(_occupyName, name); }
  const std::string& OccupyNick() const { return _occupyNick; }
  void OccupyNick(std::string_view nick) { this->Info(_occupyNick, nick); }

  void Clear() override {
    // Base comes first and lowers the bits; the fields after it are written directly, which raises
    // none.
    Base::Clear();
    _occupyId = 0;
    _occupyName.clear();
    _occupyNick.clear();
  }

 private:
  int64_t _occupyId = 0;
  std::string _occupyName, _occupyNick;
};

class MapObjFamousCityInfoComponent : public OccupiedCity<CityInfoComponent> {
 public:
  // The lists that are given are copied; those that are read last until they are set anew.
  template <class T>
  using Records = std::vector<const T*>;
  using OccupiedCity::OccupiedCity;

  int32_t LastSubState = 0;  // the boss or power phase that it left last

  // The alliance that declared war first.
  int64_t OccupyGiveUpId() const { return _occupyGiveUpId; }
  // Set from the record's first-declare fields, and without a test for presence, unlike the
  // occupier's.
  void OccupyGiveUpId(int64_t allianceId) { Info(_occupyGiveUpId, allianceId); }
  const std::string& OccupyGiveUpNick() const { return _occupyGiveUpNick; }
  void OccupyGiveUpNick(std::string_view nick) { Info(_occupyGiveUpNick, nick); }
  int32_t CityPower() const { return _cityPower; }
  void CityPower(int32_t power) { Info(_cityPower, power); }
  int32_t FirstOccupyTime() const { return _firstOccupyTime; }
  void FirstOccupyTime(int32_t time) { Info(_firstOccupyTime, time); }

  const Records<Message::DFamousCityDeclare>& DeclareList() const { return _declareList.records; }
  void DeclareList(const Records<Message::DFamousCityDeclare>& list);
  // Null if the player's alliance isn't among those that declared. The pointer is lost when
  // DeclareList is set again.
  const Message::DFamousCityDeclare* GetMyAllianceDeclare() const;
  bool IsMyAlncDeclare() const { return GetMyAllianceDeclare(); }
  const Records<Message::DFamousCityScoreRank>& FCScoreRankList() const { return _fcScoreRankList.records; }
  void FCScoreRankList(const Records<Message::DFamousCityScoreRank>& list);

  // The hot-update half sets the garrison.
  const Records<Message::HMarchGarrison>& GarrisonList() const { return _garrisonList.records; }
  // Null means that there is no list, which is told apart from an empty one: a switch between the
  // two marks GarrisonListDirty.
  void GarrisonList(const Records<Message::HMarchGarrison>* list);
  bool GarrisonListDirty = true;  // its number has changed since it was last judged
  // Not const, because it lowers GarrisonListDirty. My wins over Ally, Ally over Enemy, and None
  // means that nobody is inside.
  eRelationType GarrisonRelationType();

  void LoadData(const Message::MapObjectFamousCity& record);
  void Clear() override;

 private:
  // Pairs the pointers that readers see with the owners that keep them alive. Both are replaced
  // together in Assign; a change to one alone could leave records pointing at freed messages.
  template <class T>
  struct Copies {
    Records<T> records;
    // Held through the base class, whose header is included, as the entry types are just declared
    // here.
    std::vector<Message::Held<Message::MessageBase>> held;
    void Assign(const Records<T>& list);
  };
  // Keeps phases 2 and 3 in LastSubState and ignores the others.
  void OnSubStateLeft(int32_t subState) override;
  bool OwnMarchWorksHere() const;
  eRelationType JudgeGarrison() const;

  int64_t _occupyGiveUpId = 0;
  std::string _occupyGiveUpNick;
  int32_t _cityPower = 0, _firstOccupyTime = 0;
  Copies<Message::DFamousCityDeclare> _declareList;
  Copies<Message::DFamousCityScoreRank> _fcScoreRankList;
  Copies<Message::HMarchGarrison> _garrisonList;
  // Starts true, so a first call with null already counts as a change; so does GarrisonListDirty
  // above, for a first judgement.
  bool hasGarrisonList_ = true;
};

// The royal city and its towers are fought over across servers.
class RoyalInfoComponent : public CityInfoComponent {
 public:
  using CityInfoComponent::CityInfoComponent;

  const std::string& ControlName() const { return _controlName; }
  void ControlName(std::string_view name) { Info(_controlName, name); }
  int32_t ControlAlncServerId() const { return _controlAlncServerId; }
  // The server of the alliance in control, needed because the fight crosses servers and the
  // alliance may not be from this one.
  void ControlAlncServerId(int32_t serverId) { Info(_controlAlncServerId, serverId); }

  void Clear() override {
    // Lowers the bits as well, so the server id below is reset without reporting it.
    CityInfoComponent::Clear();
    _controlAlncServerId = 0;
  }

 protected:
  template <class Record>
  void LoadControl(const Record& record);

 private:
  std::string _controlName;
  int32_t _controlAlncServerId = 0;
};

// Takes its control fields from RoyalInfoComponent and its holder from OccupiedCity, so control
// and occupation are kept apart: each has its own alliance and server.
class MapObjRoyalCityInfoComponent : public OccupiedCity<RoyalInfoComponent> {
 public:
  using OccupiedCity::OccupiedCity;

  int32_t OccupyAlncServerId() const { return _occupyAlncServerId; }
  void OccupyAlncServerId(int32_t serverId) { Info(_occupyAlncServerId, serverId); }

  void LoadData(const Message::MapObjectRoyalCity& record);
  void Clear() override {
    // Runs the whole chain, from OccupiedCity through RoyalInfoComponent down to
    // CityInfoComponent.
    OccupiedCity::Clear();
    _occupyAlncServerId = 0;
  }

 private:
  int32_t _occupyAlncServerId = 0;
};

// A tower has control fields but no occupier, hence no OccupiedCity in between.
class MapObjRoyalCityTowerInfoComponent : public RoyalInfoComponent {
 public:
  using RoyalInfoComponent::RoyalInfoComponent;

  // A new time means that it has fired; the first one doesn't.
  int32_t NextSkillTime() const { return _nextSkillTime; }
  // The bit is chosen from the old time, since arguments are evaluated before Store runs. Going
  // from 0 to 500 stores it silently; from 500 to 800 raises RoyalPowerTowerFireTimeChange.
  void NextSkillTime(int32_t time) { Store(_nextSkillTime, time, _nextSkillTime ? Bit::RoyalPowerTowerFireTimeChange : 0); }

  void LoadData(const Message::MapObjectRoyalCityTower& record);

 private:
  // 0 means that no time is known yet, which is what keeps the first one silent.
  int32_t _nextSkillTime = 0;
};

// The flag that an alliance plants at a famous city.
class MapObjFamousCityFlagInfoComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int32_t State() const { return _state; }
  // The flag has a bit of its own, so its changes don't look like those of the city it stands at.
  void State(int32_t state) { Store(_state, state, Bit::FamousCityFlagInfoChanged); }
  int32_t StateEndTime() const { return _stateEndTime; }
  void StateEndTime(int32_t time) { Store(_stateEndTime, time, Bit::FamousCityFlagInfoChanged); }
  int64_t CityObjId() const { return _cityObjId; }
  void CityObjId(int64_t id) { Store(_cityObjId, id, Bit::FamousCityFlagInfoChanged); }

  void Clear() override {
    // Differs from the 0 of a new component, so State(0) after a Clear counts as a change.
    _state = -1;
    _stateEndTime = 0;
    _cityObjId = 0;
    // Clearing is itself reported: this bit is left raised for the next refresh, and other pending
    // ones are dropped.
    _dirty = Bit::FamousCityFlagInfoChanged;
  }

 private:
  int32_t _state = 0, _stateEndTime = 0;
  int64_t _cityObjId = 0;
};

}  // namespace SlgGame
