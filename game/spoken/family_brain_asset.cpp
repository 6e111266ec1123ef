#include "game/spoken/family_brain_asset.h"

#include "game/spoken/family_brain_model.h"
#include "game/spoken/family_reply_book.h"

namespace KelboGame::Family {

using namespace Engine;

Engine::Asset<FamilyBrainAsset> FamilyBrainAsset::Made(const std::string& actorId)
{
    const std::string path = "spoken/" + actorId;
    return Engine::IsThere<FamilyBrainAsset>(path) ? Engine::Load<FamilyBrainAsset>(path)
                                                   : Engine::Asset<FamilyBrainAsset>();
}

bool FamilyBrainAsset::HasPayload() const
{
    return (!modelAsset.empty() && !repliesAsset.empty()) || !payloadResource.empty();
}

FamilyBrainPayload FamilyBrainAsset::Payload() const
{
    FamilyBrainPayload named{modelAsset, repliesAsset};
    if ((!named.model.empty() && !named.replies.empty()) || payloadResource.empty()) return named;
    if (const auto payload = Load<FamilyBrainPayload>(payloadResource)) {
        if (named.model.empty()) named.model = payload->model;
        if (named.replies.empty()) named.replies = payload->replies;
    }
    return named;
}

const FamilyBrainModel* FamilyBrainAsset::Model() const
{
    if (!loadedModel)
        if (const std::string path = Payload().model; !path.empty()) loadedModel = Load<FamilyBrainModel>(path);
    return loadedModel.Get();
}

const FamilyReplyBook* FamilyBrainAsset::Book() const
{
    if (!loadedBook)
        if (const std::string path = Payload().replies; !path.empty()) loadedBook = Load<FamilyReplyBook>(path);
    return loadedBook.Get();
}

const FamilyBrainModel* FamilyBrainAsset::Moves() const
{
    if (!loadedMoves && !movesAsset.empty()) loadedMoves = Load<FamilyBrainModel>(movesAsset);
    return loadedMoves.Get();
}

bool FamilyBrainAsset::Prepare() const
{
    const auto [model, replies] = Payload();
    const bool modelReady = loadedModel || model.empty() || Engine::Prepare<FamilyBrainModel>(model);
    const bool bookReady = loadedBook || replies.empty() || Engine::Prepare<FamilyReplyBook>(replies);
    const bool movesReady = loadedMoves || movesAsset.empty() || Engine::Prepare<FamilyBrainModel>(movesAsset);
    return modelReady && bookReady && movesReady;
}

void FamilyBrainAsset::Release() const { loadedModel = {}, loadedMoves = {}, loadedBook = {}; }

}
