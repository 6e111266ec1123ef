#pragma once

#include "engine/data/asset.h"

namespace KelboGame::Family {

class FamilyBrainModel;
struct FamilyReplyBook;

/// Model and replies of a member in one packaged file.
struct FamilyBrainPayload {
    std::string model, replies;    // their assets

    FIELDS(FamilyBrainPayload, model, replies)
};

/// How a member talks: what it understands and answers, its manner, and its own voice. Assets "spoken/<id>".
struct FamilyBrainAsset {
    std::string actorId;
    std::string modelAsset, repliesAsset;    // read when the member is first talked to
    std::string movesAsset;                  // tells what a sentence does, whatever it is about; may be none
    std::string payloadResource;             // names what the two above leave open

    float minConfidence = 0.44f;    // of a guess that counts
    float followUpChance = 0.4f;    // of a question at the end
    float nameChance = 0.12f;       // of calling him by name
    std::string addressHi = "तव्रेन", addressRo = "Tavren";
    bool male = false;
    float echoChance = 0.4f;    // of repeating a word of his
    float ttsPitch = 1.1f, ttsRate = 0.95f;

    // Better answers from a service of one's own; without an address there is none.
    std::string cloudEndpoint, cloudAppKey;
    float cloudTimeout = 2.5f;    // seconds
    int cloudDailyLimit = 40;     // answers a day

    static Engine::Asset<FamilyBrainAsset> Made(const std::string& actorId);    // on this machine; may be none

    bool HasPayload() const;    // it can hold a talk, if its files are sound

    /// Both are kept from their first use on; none when they are missing or damaged, which is logged once.
    const FamilyBrainModel* Model() const;
    const FamilyReplyBook* Book() const;
    const FamilyBrainModel* Moves() const;

    bool Prepare() const;    // has workers read both; true when nobody has to wait for them
    void Release() const;    // they are read again when they are needed

    FIELDS(FamilyBrainAsset, actorId, modelAsset, repliesAsset, movesAsset, payloadResource, minConfidence,
           followUpChance, nameChance, addressHi, addressRo, male, echoChance, ttsPitch, ttsRate, cloudEndpoint,
           cloudAppKey, cloudTimeout, cloudDailyLimit)

private:
    FamilyBrainPayload Payload() const;

    mutable Engine::Asset<FamilyBrainModel> loadedModel, loadedMoves;
    mutable Engine::Asset<FamilyReplyBook> loadedBook;
};

}
