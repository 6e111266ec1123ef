"""Cuts the motions and measures them: blender -b --python build.py -- [people|dog]"""
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.dirname(HERE)]
import check
import cut
import dog

wanted = sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else []
for name, make in (("people", cut.main), ("dog", dog.main)):
    if not wanted or name in wanted:
        make()
if check.main():
    sys.exit("faults in the clips, see above")
