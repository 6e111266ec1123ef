#pragma once

#include "engine/data/files.h"
#include "game/family/voice/family_hindi_tts.h"
#include "game/family/voice/family_voice_input.h"

#include "engine/platform/device.h"
#include "tests/temp_folder.h"

#include <gtest/gtest.h>

// A sound file, piece by piece.
inline std::string Number(int value, int bytes)
{
    std::string text;
    for (int i = 0; i < bytes; i++) text += char(value >> (8 * i) & 255);
    return text;
}
inline std::string Chunk(const std::string& id, const std::string& body) { return id + Number(int(body.size()), 4) + body + (body.size() % 2 ? " " : ""); }
inline std::string Format(int channels, int rate, int bits)
{
    return Chunk("fmt ", Number(1, 2) + Number(channels, 2) + Number(rate, 4) + Number(0, 6) + Number(bits, 2));
}
inline std::string SoundFile(const std::string& chunks) { return "RIFF....WAVE" + chunks; }

/// Hears what the test says, and speaks when it says so.
class Phone {
    using Recogniser = Engine::Platform::Recogniser;
    using Speaker = Engine::Platform::Speaker;

public:
    Phone()
    {
        Recogniser::pretended = [this](Recogniser::Kind kind, Recogniser::Events events) -> std::unique_ptr<Recogniser> {
            if (kind == Recogniser::Kind::OnDevice && !ownRecogniser) return nullptr;
            ear = std::move(events);
            kinds.push_back(kind);
            struct Ear : Engine::Platform::Recogniser {
                explicit Ear(Phone& phone) : phone(phone) { phone.listens = true; }
                ~Ear() override { phone.listens = false; }
                bool Start() override { return true; }
                void Finish() override { phone.finishes++; }
                Phone& phone;
            };
            return std::make_unique<Ear>(*this);
        };
        Speaker::pretended = [this](Speaker::Events events) -> std::unique_ptr<Speaker> {
            events.ready(true);
            written = events.written;
            struct Mouth : Engine::Platform::Speaker {
                explicit Mouth(Phone& phone) : phone(phone) {}
                bool Write(const std::string& text, Manner, const std::string& file) override
                {
                    phone.said.push_back(text), phone.files.push_back(file);
                    return true;
                }
                Phone& phone;
            };
            return std::make_unique<Mouth>(*this);
        };
    }
    ~Phone()
    {
        Recogniser::pretended = nullptr;
        Recogniser::pretendedLeave = true;
        Speaker::pretended = nullptr;
        KelboGame::Family::FamilyVoiceInput::preferDefault = false;
    }

    void Speak(double seconds)    // what was asked for last
    {
        Engine::Files::Replace(files.back(), SoundFile(Format(1, 8000, 16) + Chunk("data", std::string(std::size_t(seconds * 16000), 'a'))));
        written(files.back());
    }

    Recogniser::Events ear;
    bool listens = false, ownRecogniser = true;
    int finishes = 0;
    std::vector<Recogniser::Kind> kinds;
    std::function<void(const std::string& file)> written;
    std::vector<std::string> said, files;

private:
    TempFolder cache;
    const Engine::Restore<std::string> folder{Engine::Platform::Device::given.cacheFolder, cache / ""};
};
