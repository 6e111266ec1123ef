"""The few things that break quietly: python3 sound/test_sound.py"""
import os
import sys
import unittest

import numpy as np

sys.path.insert(0, os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
from sound.check import seam  # noqa: E402
from effects import engines, synth  # noqa: E402
from voices import lips  # noqa: E402
from voices.melody import Spoken  # noqa: E402
from voices.text import Reader  # noqa: E402


class Reading(unittest.TestCase):
    """Hindi letters hide what is said; these words stand for the rules that find it."""
    WORDS = {"मतलब": "m a th l a b", "रहता": "r E h th aa", "पहले": "p E h l ee", "सुनकर": "s uh n k a r", "डाँटता": "D aa~ T th aa",
             "हैं": "h E~", "लगाएँ": "l a g aa ee~", "सुंदर": "s uh~ dh a r", "नमक": "n a m a k", "ज़बरदस्त": "z a b a r dh a s th",
             "यह": "y ee", "गोलगप्पे": "g oo l g a p* ee", "बच्चे": "b a ch* ee"}
    reader = Reader()    # one for all: a second in the process reads nothing now and then

    def test_words(self):
        for word, sounds in self.WORDS.items():
            heard = [s.unit + "*" * s.long for clause in self.reader.read(word) for s in clause.sounds]
            self.assertEqual(" ".join(heard), sounds, word)

    def test_clauses(self):
        clauses = self.reader.read("अरे, 25 लोग आएँगे? \"हाँ!\" उसने कहा...")
        self.assertEqual([c.end for c in clauses], [",", "?", "!", "…"])


class Mouth(unittest.TestCase):
    def test_closed_lips_stay(self):
        sounds = [Spoken("aa", 0.1, 0.1), Spoken("m", 0.2, 0.03), Spoken("aa", 0.23, 0.1), Spoken("k", 0.6, 0.05), Spoken("oo", 0.65, 0.1)]
        cues = lips.cues(sounds, 0.9)
        self.assertEqual("".join(chr(c["shape"]) if c["shape"] else "-" for c in cues), "DAD-BE")
        self.assertTrue(all(a["end"] <= b["start"] for a, b in zip(cues, cues[1:])))


class Loops(unittest.TestCase):
    def test_no_seam(self):
        random = np.random.default_rng(1)
        for x in (engines.steady(engines.ENGINES["baraati"], 950, random), synth.noise(random, 22050, {0: -40, 800: 0, 4000: -30}, True)):
            self.assertLess(seam(x), 2.5)
        self.assertGreater(seam(np.sin(np.linspace(0, 33, 22050))), 2.5)


if __name__ == "__main__":
    unittest.main()
