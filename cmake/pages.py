"""Follows the pages for newcomers, docs/new-*.md, word for word, beside the sources: pages.py FOLDER.

Each block of code is the file that the page names last before it. For a part of one, the page also names a line of
it: "after `X`" or "before `X`", where X stands in that line alone; "behind `X`" is in the same line, behind each X that
the file has. What is for several files, "`texts/*.txt`", goes to the end of each.

FOLDER gets the new files and changed copies, and as links all other assets and the sources that include a changed
header. Their paths are written to standard output. A page that no longer fits the sources becomes a test that fails.
"""

import pathlib
import re
import sys

root = pathlib.Path(__file__).resolve().parent.parent
block = re.compile(r'(.*?)\n( *)```\w*\n(.*?)\n\2```', re.DOTALL)
failure = '#include <gtest/gtest.h>\n\nTEST(Pages, {}) {{\n    FAIL() << R"page(docs/{} is out of date: {})page";\n}}\n'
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
    word, mark = place
    if word == 'behind' and mark in text:
        return text.replace(mark, f'{mark} {code}')
    lines = text.split('\n')
    found = [i for i, line in enumerate(lines) if mark in line]
    if len(found) != 1:
        raise ValueError(f'{path} has {len(found)} lines with `{mark}`, not one')
    indent = re.match(' *', lines[found[0]])[0]
    at = found[0] + (word == 'after')
    lines[at:at] = [indent + new if new else '' for new in code.split('\n')]
    return '\n'.join(lines)


def follow(page):
    path = None
    text = page.read_text()
    for match in block.finditer(text):
        before, indent, code = match.groups()
        before = ' '.join(before.split())
        path = (re.findall(r'`((?:assets|game|server|tests)/[^` ]+\.\w+)`', before) or [path])[-1]
        place = (re.findall(r'\b(after|before|behind) `([^`]+)`', before) or [None])[-1]
        code = re.sub(f'^{indent}', '', code, flags=re.MULTILINE)
        if not place and '*' not in path:
            if path.endswith(('.h', '.cpp')):  # the compiler and the tests name the lines of the page
                code = f'#line {text.count(chr(10), 0, match.start(3)) + 1} "{page}"\n{code}'
            files[path] = code + '\n'
            continue
        changed = [str(file.relative_to(root)) for file in root.glob(path)]
        if not changed:
            raise ValueError(f'there is no {path}')
        files.update({file: put(file, place, code) for file in changed})


def find_includers():
    """The sources that include a changed header, also by way of another one."""
    sources = [file for part in ('engine', 'game', 'server') for file in (root / part).rglob('*.*')]
    includes = {str(file.relative_to(root)): set(re.findall('#include "(.+)"', file.read_text())) for file in sources}
    found = set(files)
    while more := {path for path, included in includes.items() if included & found} - found:
        found |= more
    return [path for path in found - set(files) if path.endswith('.cpp')]


def write(folder, links):
    for old in folder.rglob('*'):
        if old.is_symlink() or old.is_file() and str(old.relative_to(folder)) not in files:
            old.unlink()
    for path, text in files.items():
        file = folder / path
        file.parent.mkdir(parents=True, exist_ok=True)
        if not file.exists() or file.read_text() != text:  # else nothing is compiled anew
            file.write_text(text)
    for path in links:
        link = folder / path
        if not link.exists():
            link.parent.mkdir(parents=True, exist_ok=True)
            link.symlink_to(root / path)


for page in sorted((root / 'docs').glob('new-*.md')):
    before = dict(files)
    try:
        follow(page)
    except ValueError as error:
        name = page.stem.title().replace('-', '')
        files = {**before, f'tests/{name}.cpp': failure.format(name, page.name, error)}
includers = find_includers()
assets = [str(asset.relative_to(root)) for asset in (root / 'assets').rglob('*') if asset.is_file()]
write(pathlib.Path(sys.argv[1]), includers + assets)
print(*files, *includers, sep=';', end='')
