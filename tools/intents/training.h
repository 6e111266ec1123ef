#pragma once

#include "tools/intents/patterns.h"

/// How a class is taught.
struct Course {
    int rounds = 60;
    int each = 40;           // sentences of a label in a round; 0 takes all
    float leftOut = 0.4f;    // of a sentence's features, so that no single word decides
    bool varied = true;      // with openings, closings and lost words, as orders and topics come
};

/// Teaches a model what sentences want, and gives the bytes that FamilyBrainModel reads.
std::string Train(const Sentences& sentences, const Course& course = {});
