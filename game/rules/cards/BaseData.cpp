/*
 * Holds what all things on the board share: a value that play raises and lowers, death when it
 * runs out, tags that act turn by turn, and the way to and from JSON. A change enters at
 * ValChange, passes through the overridable DoValChange and may end in Die, which empties the
 * tags; listeners hear of it through EM. DoTag works through a list of its own, taken from the
 * tags, one at a time. Tags and listeners are called in the middle of these paths, so the order in
 * which extraVal, isDead and tags are written matters to them.
 */
#include "game/rules/cards/BaseData.h"

#include <algorithm>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/data/LangTools.h"
#include "game/data/config/AttributeValues.h"
#include "game/framework/base/EM.h"
#include "game/rules/border/Effects.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/CardReferences.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunLog.h"
#include "game/rules/tags/TagFactory.h"

namespace duskvale {
namespace {

// Few cards have more than one tag, and those mostly stand in order already.
template <class Less>
void SortTags(std::vector<TagPtr>& tags, Less less) {
    // Tags that compare as equal keep the order they came in.
    if (!std::is_sorted(tags.begin(), tags.end(), less)) std::stable_sort(tags.begin(), tags.end(), less);
}

}  // namespace

std::string BaseData::GetName() const {
    return LangTools::GetLocalString(NameKey());
}

bool BaseData::IsBoss() const {
    return IsMonster() && static_cast<const BaseMonster*>(this)->MonsterType == MonsterType::Boss;
}

int BaseData::ExtraVal() const {
    const bool inRun = BaseMapData::isGaming && BaseMapData::Instance;
    // What the run adds is asked for each time and never stored in extraVal, so neither the JSON
    // nor changeVal contains it.
    return extraVal + (inRun ? Run().GetTempTypeValAdd(*this) : 0);
}

int BaseData::GetFinalVal() const {
    const int base = GetBaseVal();
    // A base of 0 stays 0 whatever is added: with an addition of 3, base 0 gives 0 and base 2
    // gives 5.
    return base == 0 ? 0 : base + ExtraVal();
}

std::string BaseData::GetShowNum() const {
    return ValEnable() ? std::to_string(GetFinalVal()) : std::string();
}

ValChangeResult BaseData::ValChange(const ValChangeInfo& info) {
    ValChangeResult result = DoValChange(info);
    if (BaseMapData::Instance) result.cd = Run().Follow(result.cd);
    return result;
}

ValChangeResult BaseData::DoValChange(const ValChangeInfo& info) {
    if (!ValEnable() || isDead) return ValChangeResult::InValid();
    // Records the amount asked for, before the limits below cut it.
    if (info.changeSource) RecordSource(*info.changeSource, info.val);

    ValChangeResult result;
    result.before = extraVal;
    // The addition never takes away more than the base. With base 5, extraVal 2 and a change of
    // -10 it becomes -5, not -8, and changeVal is -7.
    extraVal = std::max(extraVal + info.val, -GetBaseVal());
    int finalVal = GetFinalVal();
    // Only a raise is held to info.max, and a max of 0 sets no limit. With base 5, extraVal 0, a
    // change of +4, max 7 and nothing added by the run, the final 9 is 2 too high, so extraVal
    // ends at 2.
    if (info.val > 0 && info.max > 0 && finalVal > info.max) {
        extraVal -= finalVal - info.max;
        finalVal = info.max;
    }
    result.changeVal = extraVal - result.before;
    // A change that altered nothing cannot kill, even when the value already stands at 0.
    if (finalVal <= 0 && result.changeVal != 0) {
        result.cd = Die(info);
        result.isDead = true;
    }
    // Goes out after Die, so listeners find the death done and the result marked with it.
    EM::Send(CardValChangeData{Self(), result, info});
    return result;
}

// Ids count within the table of a kind; the prefix keeps monster 7 ("m_7") apart from card 7
// ("c_7").
std::string BaseData::ConfigKey() const {
    const char* kind = IsRole() ? "r_" : IsMonster() ? "m_" : "c_";
    return kind + std::to_string(Id());
}

void BaseData::RecordSource(const BaseData& source, int val) {
    auto add = [val](auto& sums, const auto& key) {
        // A sum that returns to 0 is dropped, because the CheckEffected methods only ask whether
        // the key is there: +3 and later -3 from one source leave no trace.
        if ((sums[key] += val) == 0) sums.erase(key);
    };
    add(_effectedByDataIds, source.dataId);
    add(_effectedByCIds, source.ConfigKey());
}

CountDown BaseData::Die(const ValChangeInfo& changeInfo) {
    if (isDead) return {};
    // Set before the tags are called: whatever they do to this card, a second Die returns at once
    // and DoValChange refuses.
    isDead = true;
    // The loop runs over a copy, so a tag may change the card's tags during OnDie.
    const TagMap dying = tags;
    for (const TagPtr& tag : dying) tag->OnDie(changeInfo);
    tags.Clear();
    EM::Send(CardTagChanged{Self()});
    EM::Send(CardDieData{Self(), changeInfo.sourceOwner});
    return {};
}

// Neither sets isDead nor calls the tags' OnDie, and sends no CardDieData itself.
CountDown BaseData::Destroy(const CardPtr& /*source*/) {
    Run().RemoveCard(Self());
    return {};
}

void BaseData::ResetTurnTag() {
    _turnTagCallList.assign(tags.begin(), tags.end());
    SortTags(_turnTagCallList, [](const TagPtr& a, const TagPtr& b) {
        // The lower TagCallSort goes first and index settles ties: tags with sort and index (1,
        // 4), (0, 9) and (1, 2) run as (0, 9), (1, 2), (1, 4).
        const int first = a->TagCallSort(), second = b->TagCallSort();
        return first != second ? first < second : a->index < b->index;
    });
}

CountDown BaseData::DoTag() {
    if (!TagEnable() || tags.empty()) return {};
    ResetTurnTag();
    return DoNextTag();
}

// Each begins when all that the one before it has set going is over.
CountDown BaseData::DoNextTag() {
    // Nothing brings a card back that one of its tags has killed.
    if (_turnTagCallList.empty() || isDead) return {};
    const TagPtr tag = _turnTagCallList.front();
    // Taken off before the call, so that a ResetTurnTag during it can fill the list anew without
    // losing its first tag.
    _turnTagCallList.erase(_turnTagCallList.begin());
    // The next tag waits for this one's token and then for the run to settle. The captured Self()
    // keeps the card alive until then, which a bare this would not.
    return tag->OnTurnOver().End([] { return Run().Settled(); }).End([this, self = Self()] { return DoNextTag(); });
}

CountDown BaseData::TurnOver() {
    // The list is emptied first, and addNow is true because a role whose state is still Move would
    // only queue the tag again.
    for (const WaitTagItem& item : std::exchange(waitTag, {})) {
        AddTag(item.tId, item.turnCount, true, item.initParams);
    }
    return {};
}

void BaseData::SendTagChange() const {
    if (IsRole()) {
        EM::Send(RoleTagChanged{std::static_pointer_cast<RoleCard>(Self())});
    } else {
        EM::Send(CardTagChanged{Self()});
    }
}

CountDown BaseData::AddTag(const std::string& tId, int turnCount, bool addNow, const std::vector<int>& initParam) {
    if (!TagEnable()) return {};
    if (tId.empty()) {
        engine::Log::Info("卡片添加Tag为空");
        return {};
    }
    // Written before it is decided whether the tag must wait, so a postponed tag is logged twice:
    // now and when TurnOver adds it.
    if (runLogEnabled) RunLog("卡片", GetName(), ",添加词缀:", tId);
    if (!addNow && IsRole() && static_cast<const RoleCard*>(this)->gameState == RoleGameState::Move) {
        waitTag.push_back({tId, turnCount, initParam});
        return {};
    }
    CountDown token;
    // A tag already held is extended by Append, so no second one of the same id comes to stand
    // beside it. When Append throws or the id is unknown, no change event is sent.
    if (const TagPtr held = tags.Get(tId)) {
        try {
            token = held->Append(turnCount, initParam);
        } catch (...) {
            // A tag that cannot be given twice is a mistake of the tables; the card stays as it is.
            engine::Log::Caught("词缀" + tId + "叠加失败:");
            return {};
        }
    } else {
        const TagPtr tag = TagFactory::CreateTag(tId, turnCount, initParam);
        if (!tag) {
            engine::Log::Warning("不存在的词缀:" + tId);
            return {};
        }
        // Owner and place in tags come before OnAdd, so the tag can already reach its card and be
        // found on it.
        tag->SetOwner(Self());
        tags.Set(tag);
        token = tag->OnAdd();
    }
    SendTagChange();
    return token;
}

void BaseData::RemoveTag(const std::string& tagId) {
    if (!TagEnable()) return;
    // Fetched first, since the tag must outlive its removal: OnRemoved runs when HasTag already
    // answers false.
    const TagPtr tag = tags.Get(tagId);
    tags.Remove(tagId);
    if (tag) tag->OnRemoved();
    SendTagChange();
}

std::vector<TagPtr> BaseData::GetTags(const std::function<bool(const BaseTag&)>& filter) const {
    std::vector<TagPtr> found;
    for (const TagPtr& tag : tags) {
        if (!filter || filter(*tag)) found.push_back(tag);
    }
    SortTags(found, [](const TagPtr& a, const TagPtr& b) { return a->index < b->index; });
    return found;
}

std::vector<TagPtr> BaseData::GetBadTags() const {
    return GetTags([](const BaseTag& tag) { return tag.GetTagType() == TagType::Nerf; });
}

std::vector<TagPtr> BaseData::GetTags(const TagSelectorCfg* selector) const {
    if (!selector) return {};
    std::vector<TagPtr> found = GetTags([selector](const BaseTag& tag) {
        // Every other mode goes by the list of ids.
        if (selector->mode == TagSelectorCfg::ByTagType) return tag.GetTagType() == selector->tagType;
        return std::find(selector->tagIds.begin(), selector->tagIds.end(), tag.TagId()) != selector->tagIds.end();
    });
    // A count of 0, or one that covers all that was found, takes everything in index order and
    // leaves the run's generator untouched. Of 5 tags, a count of 2 draws two.
    const bool takesSome = selector->count > 0 && selector->count < static_cast<int>(found.size());
    return takesSome ? RandomTools::Sampling(found, selector->count, &Run().Random) : found;
}

void BaseData::ViewShow(const ViewPtr& view) {
    // The count rises even outside a run. _wasShown is spent by the first view, so it silences
    // OnShow only once.
    if (_showCount++ > 0 || std::exchange(_wasShown, false)) return;
    if (BaseMapData::isGaming) OnShow(view);
}

void BaseData::ViewHide(const ViewPtr& view) {
    if (_showCount < 0) return;
    if (--_showCount == 0 && BaseMapData::isGaming) OnHide(view);
}

void BaseData::LoadSuc() {
    if (!TagEnable()) return;
    waitTag.clear();
    // Each tag gets its owner before it wakes, and the loop runs over a copy so that waking may
    // alter the tags.
    const TagMap held = tags;
    for (const TagPtr& tag : held) {
        tag->SetOwner(Self());
        tag->LoadSuc();
    }
    // A number read from JSON stays, even one below 0 from CardReferences.
    if (dataId == 0) dataId = BaseMapData::NextIdOrNone();
}

std::vector<Decoration> BaseData::Decorations() const {
    return {};
}

CardPtr BaseData::DeepCopy(bool isHistory) const {
    // The copier copies member by member, so the new card's list and map still point at the
    // original's tags. Both are emptied and each tag is copied and bound to the new card;
    // otherwise the two cards would share tags.
    CardPtr copy = copier(*this);
    copy->_turnTagCallList.clear();
    copy->tags.Clear();
    for (const TagPtr& tag : tags) {
        TagPtr tagCopy = tag->DeepCopy();
        tagCopy->SetOwner(copy);
        copy->tags.Set(std::move(tagCopy));
    }
    // No view shows the copy yet.
    copy->_showCount = 0;
    copy->_wasShown = isHistory && (_wasShown || _showCount > 0);
    if (!isHistory && BaseMapData::isGaming) {
        copy->dataId = BaseMapData::NextIdOrNone();
        copy->isDead = false;
    }
    return copy;
}

void BaseData::Members(engine::JsonMembers& json) {
    // Anything but a pair leaves row and col as they are.
    json.Property("p", std::vector<int>{row, col}, [this](const std::vector<int>& cell) {
        if (cell.size() == 2) SetPos({cell[0], cell[1]});
    });
    // Type and id are only written, as MakeFor must read them before there is an object to fill.
    json.WriteOnly("_dt_", DataType());
    json.WriteOnly("id", Id());
    json("v", val);
    json("ev", extraVal);
    json("d", isDead);
    json("t", tags);
    json("dId", dataId);
    json("eci", _effectedByDataIds);
    json("eci2", _effectedByCIds);
}

CardPtr BaseData::MakeFor(const engine::Json& in) {
    if (!in.is_object() || !in.contains("id") || !in.contains("_dt_")) return nullptr;
    const int id = engine::FromJson<int>(in["id"]);
    switch (engine::FromJson<CardType>(in["_dt_"])) {
        case CardType::Role:
            // A role comes from CardFactory already initialised and, in a run, numbered; the other
            // kinds come bare from their managers. FromJson reads the stored members over that.
            return CardFactory::CreateRole(id);
        case CardType::Monster:
            return MonsterManager::CreateMonster(id);
        default:
            return CardManager::CreateCard(id, in.contains("bLv") ? engine::FromJson<int>(in["bLv"]) : 0);
    }
}

CardPtr BaseData::FromJson(const engine::Json& in) {
    // While a CardReferences lives, the JSON holds only a number, and Read finds or makes the card
    // behind it.
    if (CardReferences* cards = CardReferences::Now()) return cards->Read(in);
    CardPtr card = MakeFor(in);
    if (card) engine::FromJson(in, *card);
    return card;
}

bool BaseData::WriteReference(engine::Json& out, BaseData* card) {
    CardReferences* cards = CardReferences::Now();
    if (cards) out = cards->Write(card);
    // False means that out was left untouched, so the caller can write the card in full.
    return cards != nullptr;
}

}  // namespace duskvale
