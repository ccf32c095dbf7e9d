"""Follows the pages for newcomers, docs/new-*.md, word for word, beside the sources: pages.py FOLDER.

Each block of code is the file that the page names last before it. For a part of one, the page also names a line of
it: "after `X`" or "before `X`", where X stands in that line alone; "in place of `X`" exchanges as many lines as the
block has. What is for several files, "`texts/*.txt`", goes to the end of each. FOLDER gets the new files and changed
copies, whose paths are written to standard output, and all other assets as links.
"""

import pathlib
import re
import sys

root = pathlib.Path(__file__).resolve().parent.parent
block = re.compile(r'(.*?)\n( *)```\w*\n(.*?)\n\2```', re.DOTALL)
# The text of each file that the pages write or change, by its path. The program needs to know its own assets.
files = {'engine/core/Application.cpp': (root / 'engine/core/Application.cpp').read_text()}


def strip(text):
    return '\n'.join(line.strip() for line in text.strip().split('\n'))


def put(path, place, code):
    """Returns the text of a file with a block in its place."""
    text = files.get(path) or (root / path).read_text()
    if strip(code) in strip(text):
        return text  # somebody has followed the page
    if not place:
        return text + code + '\n'
    word, line = place
    lines = text.split('\n')
    found = [i for i, other in enumerate(lines) if line in other]
    if len(found) != 1:
        raise ValueError(f'{path} has {len(found)} lines with `{line}`, not one')
    at = found[0] + (word == 'after')
    indent = re.match(' *', lines[found[0]])[0]
    added = [indent + new if new else '' for new in code.split('\n')]
    lines[at:at + len(added) if word == 'in place of' else at] = added
    return '\n'.join(lines)


def follow(page):
    path = None
    for before, indent, code in block.findall(page.read_text()):
        before = ' '.join(before.split())
        path = (re.findall(r'`((?:assets|game|server|tests)/[^` ]+\.\w+)`', before) or [path])[-1]
        place = (re.findall(r'\b(after|before|in place of) `([^`]+)`', before) or [None])[-1]
        code = re.sub(f'^{indent}', '', code, flags=re.MULTILINE)
        if not place and '*' not in path:
            files[path] = code + '\n'
            continue
        changed = [str(file.relative_to(root)) for file in root.glob(path)]
        if not changed:
            raise ValueError(f'there is no {path}')
        files.update({file: put(file, place, code) for file in changed})


def write(folder):
    for old in folder.rglob('*'):
        if old.is_symlink() or old.is_file() and str(old.relative_to(folder)) not in files:
            old.unlink()
    for path, text in files.items():
        file = folder / path
        file.parent.mkdir(parents=True, exist_ok=True)
        if not file.exists() or file.read_text() != text:  # else nothing is compiled anew
            file.write_text(text)
    for asset in (root / 'assets').rglob('*'):
        link = folder / asset.relative_to(root)
        if asset.is_file() and not link.exists():
            link.parent.mkdir(parents=True, exist_ok=True)
            link.symlink_to(asset)


for page in sorted((root / 'docs').glob('new-*.md')):
    try:
        follow(page)
    except ValueError as error:
        sys.exit(f'error: docs/{page.name} is out of date: {error}')
write(pathlib.Path(sys.argv[1]))
print(*files, sep=';', end='')
