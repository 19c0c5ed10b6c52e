#!/usr/bin/env python3
"""The formatter of markup changes the white space between tags and nothing else."""
import pathlib
import runpy
import unittest
from xml.etree.ElementTree import canonicalize

formatted = runpy.run_path(str(pathlib.Path(__file__).parents[2] / "tools/format_markup"))["formatted"]

AWKWARD = """<!-- a <b> comment --><object name="A"><Rect/><object name="B"><Text text="1 > 0,  a, b, c&#10;"/></object><Image/>
<Text><text><![CDATA[ <color=red>  x ]]></text></Text><use template='t' %s/></object>""" % " ".join(
    f'field{i}="some  value"' for i in range(30))


class Formatter(unittest.TestCase):
    def test_meaning_and_comments_stay(self):
        result = formatted(AWKWARD)
        self.assertEqual(canonicalize(result, strip_text=True, with_comments=True),
                         canonicalize(AWKWARD, strip_text=True, with_comments=True))
        self.assertIn("<![CDATA[ <color=red>  x ]]>", result)

    def test_lines_are_short_and_a_second_run_changes_nothing(self):
        result = formatted(AWKWARD)
        self.assertLessEqual(max(map(len, result.splitlines())), 160)
        self.assertEqual(formatted(result), result)

    def test_damaged_markup_is_refused(self):
        for source in ("<object><Rect></object>", "<object>", "words"):
            self.assertRaises(ValueError, formatted, source)


unittest.main()
