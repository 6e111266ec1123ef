"""Where the scripts find the plan and put what they make."""
import os

MAKE = os.path.dirname(os.path.abspath(__file__))
ROOT = os.path.dirname(os.path.dirname(MAKE))
PLAN = os.path.join(MAKE, "world", "world.json")
MODELS = os.path.join(ROOT, "content", "models")
SCRATCH = os.path.join(ROOT, "build", "content")     # lists that only the makers read


def scratch(kind):
    folder = os.path.join(SCRATCH, kind)
    os.makedirs(folder, exist_ok=True)
    return folder
