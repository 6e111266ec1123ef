"""The list of all effects, and how loud each one is."""
import os
from concurrent.futures import ProcessPoolExecutor
from dataclasses import dataclass
from typing import Callable

import numpy as np

from sound import audio, cache
from voices import recorded
from . import animals, engines, fireworks, places, signals, things

HERE = os.path.dirname(os.path.abspath(__file__))
LAYERS = ("low", "middle", "high")
ENGINE = -14.5    # the game plays them at a quarter of that while they idle
SHIPPED = ("festival/", "house/", "services/", "phone/", "places/", "steps/", "dog/", "atv/", "sports/", "races/", "vehicles/skid", "vehicles/horn", "vehicles/exhaust-pop", "vehicles/truck", "vehicles/winch",
           "vehicles/jets", "vehicles/door", "vehicles/indicator", "fireworks/",
           *(f"engines/{name}/{part}" for name in engines.DRIVEN for part in (*LAYERS, "ignition")),
           *(f"engines/{name}/loop" for name in engines.ENGINES if name.startswith("traffic-")),
           *(f"vehicles/{what}-impact" for what in ("metal", "heavy", "glass")))


@dataclass(frozen=True)
class Effect:
    make: Callable            # gets a source of chance, gives samples
    loop: bool = False
    lufs: float = -18.0       # loops that lie under everything are quieter
    quality: float = 2.0


def _engines():
    for name, engine in engines.ENGINES.items():
        speeds = dict(zip(LAYERS, engine.speeds), loop=engine.loop)
        for layer, speed in speeds.items():
            yield f"engines/{name}/{layer}", Effect(lambda r, e=engine, v=speed: engines.steady(e, v, r), True, ENGINE)
        kick = len(engine.fires) == 1
        yield f"engines/{name}/ignition", Effect(lambda r, e=engine, k=kick: engines.ignition(e, r, k))
    for name, speeds in engines.ELECTRIC.items():
        for layer, speed in dict(zip(LAYERS, speeds), loop=2800).items():
            yield f"engines/{name}/{layer}", Effect(lambda r, v=speed: engines.electric(v, r), True, ENGINE)
        yield f"engines/{name}/ignition", Effect(lambda r: engines.ready_tone(), lufs=-20)
    yield "vehicles/truck", Effect(lambda r: engines.steady(engines.TRUCK, 780, r, 3.0), True)


def _steps():
    for ground in ("floor", "paving", "grass", "mud"):
        for k in range(1, 5):
            yield f"steps/{ground}-{k}", Effect(lambda r, g=ground: things.step(r, g), lufs=-24, quality=1)


def catalogue():
    quad = engines.ENGINES["tavren-atv"]
    return {
        **dict(_engines()), **dict(_steps()),
        # The quad's three clips are read from the folder of shipped files, not from the package.
        "atv/idle": Effect(lambda r: engines.steady(quad, 1500, r), True),
        "atv/pull": Effect(lambda r: engines.steady(engines.pulling(quad), 4300, r), True),
        "atv/start": Effect(lambda r: engines.ignition(quad, r)),
        "vehicles/skid": Effect(signals.skid, True), "vehicles/horn": Effect(signals.horn),
        "vehicles/jets": Effect(signals.jets, True),
        "vehicles/exhaust-pop": Effect(fireworks.exhaust_pop), "vehicles/metal-impact": Effect(things.metal_impact),
        "vehicles/glass-impact": Effect(things.glass_impact), "vehicles/heavy-impact": Effect(things.heavy_impact),
        "vehicles/winch": Effect(things.winch, True), "vehicles/door": Effect(things.car_door, lufs=-20), "vehicles/indicator": Effect(things.indicator, lufs=-26, quality=1),
        "services/hammer": Effect(things.panel_hammer, lufs=-22), "services/fuel": Effect(things.fuel_flow, True, -24),
        "services/wash": Effect(things.car_wash, lufs=-21), "festival/lighter": Effect(things.lighter, lufs=-26),
        "dog/bark-1": Effect(animals.bark_once), "dog/bark-2": Effect(animals.bark_twice),
        "dog/whine-1": Effect(animals.whine_long, lufs=-20), "dog/whine-2": Effect(animals.whine_short, lufs=-20),
        "sports/strike": Effect(things.ball_strike), "sports/bounce": Effect(things.ball_bounce),
        "sports/score": Effect(signals.score), "sports/racket": Effect(things.racket, lufs=-20),
        "races/count": Effect(signals.grid_light, lufs=-15), "races/go": Effect(signals.race_start, lufs=-15),
        "fireworks/launch": Effect(fireworks.launch, lufs=-21), "fireworks/burst": Effect(fireworks.burst, lufs=-12),
        "fireworks/bang": Effect(fireworks.bang, lufs=-13), "fireworks/crackle": Effect(fireworks.crackle),
        "fireworks/chain": Effect(fireworks.chain), "fireworks/fuse": Effect(fireworks.fuse, True, -25),
        "fireworks/fountain": Effect(fireworks.fountain, True, -21), "fireworks/spinner": Effect(fireworks.spinner, True, -21),
        "fireworks/pop": Effect(fireworks.pop), "fireworks/comet": Effect(fireworks.comet, lufs=-22),
        "fireworks/bee": Effect(fireworks.bee, lufs=-21), "fireworks/rocket": Effect(fireworks.rocket, lufs=-19),
        "places/rain": Effect(places.rain, True, -22), "places/thunder": Effect(places.thunder),
        "places/street": Effect(places.street, True, -26, 1), "places/garden": Effect(places.garden, True, -26, 1),
        "places/night": Effect(places.night, True, -27, 1), "places/market": Effect(places.market, True, -20, 1),
        "house/cooking": Effect(things.cooking, True, -26, 1), "house/television": Effect(things.television, True, -26, 1),
        "house/slide": Effect(things.slide, True, -26, 1),
        "house/fan": Effect(things.fan, True, -27, 1), "house/lift": Effect(things.lift, True, -26, 1),
        "house/door-open": Effect(things.door_open, lufs=-23), "house/door-close": Effect(things.door_close, lufs=-21),
        "house/coffee-machine": Effect(things.coffee_machine, True, -23),
        "phone/notification": Effect(signals.notification, lufs=-20),
    }


def _level_loop(x, lufs):
    """Loops keep their shape: no fades, no limiter that would know only one side of the seam."""
    gain = audio.db(lufs - audio.loudness(np.concatenate([x, x])))
    return x * min(gain, audio.PEAK / np.abs(x).max())


def _level_shot(x, lufs):
    """A short blow is judged by its loudest tenth of a second, not by the silence after it."""
    power = np.convolve(audio._k_weight(x, audio.RATE) ** 2, np.ones(2205) / 2205)
    loud = -0.691 + 10 * np.log10(power.max() + 1e-12)
    x = audio.limit(x * audio.db(lufs + 6 - loud))
    end = np.nonzero(np.abs(x) > audio.db(-58))[0][-1]
    return audio.fade(x[:end + 200], 0.0005, min(0.02, end / audio.RATE / 4))


def _make(job):
    name, recording, target = job
    effect = catalogue()[name]
    x = audio.load(recording) if recording else effect.make(np.random.default_rng(int(cache.digest(name), 16)))
    x = x - x.mean()
    audio.save(target, _level_loop(x, effect.lufs) if effect.loop else _level_shot(x, effect.lufs), effect.quality)


def build(recordings, out, work, jobs):
    """Makes what is new or changed. Returns (effects, effects made)."""
    made, waiting = cache.Made(out, work), []
    code = cache.code_of(HERE, os.path.join(HERE, "..", "sound", "audio.py"))
    effects = {name: effect for name, effect in catalogue().items() if name.startswith(SHIPPED)}
    for name in effects:
        recording = recorded.find(recordings, "effects", name)
        key = cache.digest(code, open(recording, "rb").read() if recording else "")
        if not made.fresh(name + ".ogg", key):
            waiting.append((name + ".ogg", key, (name, recording, os.path.join(out, name + ".ogg"))))
    if waiting:
        with ProcessPoolExecutor(jobs) as pool:
            for (name, key, _), _ in zip(waiting, pool.map(_make, [w[2] for w in waiting])):
                made.note(name, key)
    made.keep_only("", {name + ".ogg" for name in effects})
    made.write()
    return len(effects), len(waiting)
