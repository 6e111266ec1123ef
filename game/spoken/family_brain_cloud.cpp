#include "game/spoken/family_brain_cloud.h"

#include "engine/core/log.h"
#include "engine/data/dates.h"
#include "engine/data/preferences.h"
#include "engine/data/text.h"
#include "engine/net/network.h"
#include "engine/platform/device.h"
#include "game/spoken/family_brain_model.h"
#include "game/spoken/family_speech_filter.h"

#include <algorithm>
#include <cmath>

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr double Grace = 0.5;    // seconds that an answer may come too late

std::string DayKey(const std::string& actorId) { return "brain-cloud-" + actorId + "-day"; }
std::string CountKey(const std::string& actorId) { return "brain-cloud-" + actorId + "-n"; }

std::string ClockTime(float hour)
{
    char text[8];
    std::snprintf(text, sizeof text, "%02d:%02d", int(hour) % 24, int((hour - std::floor(hour)) * 60));
    return text;
}

/// The same question, however it is spaced. The normal form knows no "5-3" and writes "1000" as "100".
std::string KeyOf(const std::string& text)
{
    std::string sum;
    bool counts = false;
    for (const char sign : text) {
        counts |= sign >= '0' && sign <= '9';
        if ((sign >= '0' && sign <= '9') || std::string_view("+-*/=%^").find(sign) != std::string_view::npos)
            sum += sign;
    }
    for (const char* sign : {"×", "÷", "−"})
        if (text.find(sign) != text.npos) sum += sign;
    return FamilyBrainModel::Normalize(text) + (counts ? " " + sum : "");
}

/// What the service reads.
struct Req {
    std::string actor, text, place, doing, time;
    std::vector<std::string> recent;

    FIELDS(Req, actor, text, place, doing, time, recent)
};

}

struct FamilyBrainCloud::Answer {
    std::string hi, ro;
    bool cached = false;

    FIELDS(Answer, hi, ro, cached)
};

struct FamilyBrainCloud::Kept {
    std::vector<std::string> keys, hi, ro;

    FIELDS(Kept, keys, hi, ro)
};

struct FamilyBrainCloud::Question {
    FamilyBrainAsset member;
    std::string key, body;
    Answered answered;
};

bool FamilyBrainCloud::Enabled(const FamilyBrainAsset& member) { return !Text::Blank(member.cloudEndpoint); }

bool FamilyBrainCloud::Ask(World& world, const FamilyBrainAsset& member, const std::string& text,
                           const std::string& place, const std::string& doing, float hour,
                           const std::vector<std::string>& recent, Answered answered)
{
    if (!Enabled(member) || Text::Blank(text)) return false;
    auto* cloud = world.First<FamilyBrainCloud>();
    if (!cloud) {
        Object& home = world.Create("Family brain cloud");
        world.scenes.Keep(home);
        cloud = &home.Add<FamilyBrainCloud>();
    }
    const std::string key = KeyOf(text);
    const Answers& known = cloud->Cache(member.actorId);
    if (const auto found = std::ranges::find(known, key, &Answers::value_type::first); found != known.end()) {
        answered(FamilyVariant(found->second));
        return true;
    }
    if (cloud->busy || Net::Network::Reach() == Net::Network::Reachability::None || !cloud->UnderDailyLimit(member))
        return false;
    const Req request{member.actorId, text, place, doing, ClockTime(hour), recent};
    cloud->Start(cloud->Post(std::make_shared<Question>(Question{member, key, Write(request), std::move(answered)})));
    return true;
}

Sequence FamilyBrainCloud::Post(Shared<Question> question)
{
    const FamilyBrainAsset& member = question->member;
    FamilyVariant answer;
    {
        const Restore asking(busy, true);
        Net::Http::Headers headers{"content-type: application/json"};
        if (!member.cloudAppKey.empty()) headers.push_back("x-app-key: " + member.cloudAppKey);
        const double sent = Clock().Real();
        const Net::Request request =
            Net::Http::Post(member.cloudEndpoint, headers, question->body, std::ceil(double(member.cloudTimeout)));
        co_await request;
        if (Take(request, *question, Clock().Real() - sent)) answer = Cache(member.actorId).back().second;
    }
    question->answered(answer);
}

bool FamilyBrainCloud::Take(const Net::Request& finished, Question& question, double seconds)
{
    const FamilyBrainAsset& member = question.member;
    Answer answer;
    try {
        const bool inTime = seconds <= double(member.cloudTimeout) + Grace;
        if (finished.Result() == Net::HttpResult::Answered && inTime) Read(finished.Body(), answer);
    } catch (const BadData&) {
        answer = {};    // some proxy's page
    }
    const bool usable = FamilySpeechFilter::TryAccept(answer.hi) && FamilySpeechFilter::TryAccept(answer.ro);
    const std::string took = " " + std::to_string(std::lround(seconds * 1000)) + " ms";
    if (!usable) {
        constexpr const char* outcomes[] = {"answered", "refused", "no connection", "bad body"};
        Log::Message("[FamilyBrainCloud] fallback " + std::string(outcomes[int(finished.Result())]) + " " +
                     std::to_string(finished.Status()) + took);
        return false;
    }
    Cache(member.actorId).emplace_back(question.key, FamilyVariant{answer.hi, answer.ro});
    Save(member.actorId);
    if (auto* store = world.Made<Preferences>())
        store->Set(CountKey(member.actorId), store->Number(CountKey(member.actorId)) + 1);
    Log::Message("[FamilyBrainCloud] ok" + took);
    return true;
}

FamilyBrainCloud::Answers& FamilyBrainCloud::Cache(const std::string& actorId)
{
    const auto [cache, fresh] = caches.try_emplace(actorId);
    if (!fresh) return cache->second;
    try {
        Kept kept;
        if (const auto text = Files::Read(PathFor(actorId))) Read(*text, kept, nullptr, PathFor(actorId));
        const std::size_t whole = std::min(kept.hi.size(), kept.ro.size());
        for (std::size_t i = 0; i < std::min(kept.keys.size(), whole); i++)
            cache->second.emplace_back(kept.keys[i], FamilyVariant{kept.hi[i], kept.ro[i]});
        if (whole < kept.keys.size()) throw BadData("an answer is missing");
    } catch (const std::exception& e) {
        Log::Warning("[FamilyBrainCloud] cache " + std::string(e.what()));
    }
    return cache->second;
}

void FamilyBrainCloud::Save(const std::string& actorId)
{
    Kept kept;
    for (const auto& [key, answer] : Cache(actorId))
        kept.keys.push_back(key), kept.hi.push_back(answer.t), kept.ro.push_back(answer.r);
    try {
        Files::Replace(PathFor(actorId), Write(kept));
    } catch (const IoError& e) {
        Log::Warning("[FamilyBrainCloud] save " + std::string(e.what()));
    }
}

std::string FamilyBrainCloud::PathFor(const std::string& actorId) const
{
    return Platform::Device::Of(world).dataFolder + "/brain-cloud-" + actorId + ".json";
}

bool FamilyBrainCloud::UnderDailyLimit(const FamilyBrainAsset& member)
{
    auto* store = world.Made<Preferences>();
    if (!store) return false;    // nobody could count
    const std::string today = Dates::Show(Dates::Utc(), "yyyyMMdd");
    if (store->Text(DayKey(member.actorId)) != today) {
        store->Set(DayKey(member.actorId), today);
        store->Set(CountKey(member.actorId), 0);
    }
    return store->Number(CountKey(member.actorId)) < member.cloudDailyLimit;
}

}
