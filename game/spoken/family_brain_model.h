#pragma once

#include "engine/data/asset.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace KelboGame::Family {

/// Guesses what somebody wants who says a sentence. The tool `intents` trains it with the same normal form and features.
class FamilyBrainModel {
public:
    static constexpr std::string_view Magic = "FBM1";

    explicit FamilyBrainModel(std::string_view bytes);    // BadData when they are no whole model

    std::vector<std::string> Labels;

    struct Guess {
        int label = 0;
        float confidence = 0;    // 0 to 1
    };
    /// Also tells how likely each label is, if asked.
    Guess Predict(std::string_view text, std::vector<float>* probabilities = nullptr) const;

    /// The one normal form of all talk: lower case, words with one space between, spellings that sound alike made one.
    static std::string Normalize(std::string_view text);
    static std::int32_t WordHash(std::string_view normalWord);

    /// The row of the table for each word, each pair and each short run of letters in a text.
    static std::vector<std::uint32_t> Features(std::string_view text, std::uint32_t buckets);

private:
    std::uint32_t buckets = 0, dim = 0;
    std::vector<float> rowScale;
    std::vector<std::int8_t> emb;    // a row of dim for each bucket
    std::vector<float> w, b;         // dim weights and a bias for each label
};

}

/// The model of a member is a file of its own, since all share one.
template<> struct Engine::AssetFile<KelboGame::Family::FamilyBrainModel> {
    static constexpr const char* Ending = ".intents";

    static KelboGame::Family::FamilyBrainModel Read(const std::string& bytes, const std::string& file)
    {
        try {
            return KelboGame::Family::FamilyBrainModel(bytes);
        } catch (const BadData& e) {
            throw BadData(file + ": " + e.what());
        }
    }
};
