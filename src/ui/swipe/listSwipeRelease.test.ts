/*
 * Checks the decision whether a released row stays open, with distances and speeds just past or
 * short of its limits.
 */
import { opensOnRelease } from './listSwipeRelease';

// The flick travels only 13, short of the 40 needed, so its speed of -501 alone opens the row.
test.each([
  { what: 'a closed row past the threshold', start: 0, dragged: -41, velocity: 0, opens: true },
  { what: 'a closed row short of it', start: 0, dragged: -39, velocity: 0, opens: false },
  { what: 'a short flick to the left', start: 0, dragged: -13, velocity: -501, opens: true },
  { what: 'an open row pulled back a little', start: -180, dragged: 15, velocity: 0, opens: true },
  { what: 'an open row pulled back further', start: -180, dragged: 21, velocity: 0, opens: false },
  { what: 'an open row flicked back', start: -180, dragged: 5, velocity: 201, opens: false },
  { what: 'an open row pulled past its end', start: -180, dragged: -30, velocity: 0, opens: true },
])('$what: opens $opens', ({ start, dragged, velocity, opens }) => {
  // The content can't stand right of its resting place, hence the cap at 0: -180 pulled back by 15
  // gives -165.
  const release = {
    startTranslateX: start,
    translateX: Math.min(0, start + dragged),
    translationX: dragged,
    velocityX: velocity,
  };
  expect(opensOnRelease(release)).toBe(opens);
});
