/*
 * Plays sequences of sends through one submission against a small store in memory, and compares
 * what the store holds with what the submission tells of itself. Each step pairs a text with an
 * outcome, which decides what `post` answers and whether the store is reached. The two tests after
 * the table sort single failures into refusals and unheard ones, and follow which day goes out
 * when a dated record is sent again.
 */
import { createSubmission } from './createSubmission';
import { AppUpgradeRequiredError } from './envelope';

type Body = Record<string, unknown>;

const failures = {
  refused: () => ({ status: 0, info: 'No' }),
  'refused as text': () => ({ status: '0', info: 'No' }),
  'taken before': () => ({ status: -1 }),
  lost: () => new Error('Network Error'),
  'web page': () => '<html>Bad gateway</html>',
  empty: () => ({}),
  busy: () => ({ status: 1101 }),
  'session ended': () => ({ status: 999 }),
  upgrade: () => {
    throw new AppUpgradeRequiredError('请升级APP');
  },
};
type Failure = keyof typeof failures;

/** What one holds after each text was sent; the server keeps the first one of each token. */
async function afterSending(
  steps: readonly (readonly [text: string, answer: Failure | 'stored' | 'unheard'])[],
) {
  const stored = new Map<unknown, unknown>();
  // The status is a text here, so `send` can only take it for accepted once it has made a number
  // of it.
  function store({ api_token, text }: Body) {
    const is_request_repeat = stored.has(api_token);
    if (!is_request_repeat) stored.set(api_token, text);
    return { status: '1', is_request_repeat };
  }
  const submission = createSubmission();
  let answer: unknown;
  for (const [text, outcome] of steps) {
    const post = async (body: Body) => {
      // These outcomes skip the store: 'lost' keeps nothing, whereas 'unheard' stores first and
      // then loses the answer.
      if (outcome !== 'stored' && outcome !== 'unheard') return failures[outcome]();
      const answered = store(body);
      // The error is returned, not thrown. It is neither accepted nor refused, so the content
      // stays noted.
      return outcome === 'stored' ? answered : failures.lost();
    };
    // 'upgrade' does throw. The content was noted before `post` ran, so it counts as unheard all
    // the same.
    answer = await submission.send({ text }, post).catch(error => error);
  }
  const state = [submission.isOutdated() && 'outdated', submission.isUnheard() && 'unheard'];
  // With A unheard and then B stored, B meets A's token: the store keeps A, two contents are
  // noted, and this reads 'A outdated'.
  return { answer, told: [...stored.values(), ...state.filter(Boolean)].join(' ') };
}

test.each([
  ['A', [['A', 'stored']]],
  [
    'A A',
    [
      ['A', 'stored'],
      ['A', 'stored'],
    ],
  ], // two records, one after the other
  [
    'A',
    [
      ['A', 'unheard'],
      ['A', 'stored'],
    ],
  ],
  [
    'A',
    [
      ['A', 'unheard'],
      ['A', 'refused'],
      ['A', 'stored'],
    ],
  ],
  [
    'A outdated',
    [
      ['A', 'unheard'],
      ['B', 'stored'],
    ],
  ],
  [
    'A outdated',
    [
      ['A', 'unheard'],
      ['B', 'refused'],
      ['B', 'stored'],
    ],
  ],
  [
    'A B',
    [
      ['A', 'unheard'],
      ['B', 'stored'],
      ['B', 'stored'],
    ],
  ], // what follows an outdated answer
  [
    'B',
    [
      ['A', 'refused'],
      ['B', 'unheard'],
      ['B', 'stored'],
    ],
  ],
  [
    'B',
    [
      ['A', 'lost'],
      ['B', 'stored'],
    ],
  ],
  [
    'A unheard',
    [
      ['A', 'unheard'],
      ['A', 'refused'],
    ],
  ],
  [
    'A unheard',
    [
      ['A', 'unheard'],
      ['B', 'lost'],
    ],
  ],
] as const)('%s: %j', async (told, steps) => {
  expect((await afterSending(steps)).told).toBe(told);
});

test('only an answer of the server itself is a refusal, and its status a number', async () => {
  const unheard: string[] = [];
  for (const failure of Object.keys(failures) as Failure[]) {
    const { answer, told } = await afterSending([['A', failure]]);
    if (told === 'unheard') unheard.push(failure);
    else expect(answer).toMatchObject({ status: expect.any(Number) });
  }
  // 'taken before' is not among them: its -1 is a status outside the undecided ones, hence a
  // refusal.
  expect(unheard).toEqual(['lost', 'web page', 'empty', 'busy', 'session ended', 'upgrade']);
  expect((await afterSending([['A', 'stored']])).answer).toMatchObject({ status: 1 });
});

test('sent again on another day a record is still the same one, with its day until that is refused', async () => {
  const submission = createSubmission();
  const days: unknown[] = [];
  const sendOn = (day: string, answer: () => unknown) => {
    const post = async (body: Body) => {
      days.push(body.day);
      return answer();
    };
    // The contents leave out the day, so all six sends share one entry.
    return submission.send({ text: 'A', day }, post, { text: 'A' });
  };
  const store = () => ({ status: 1, is_request_repeat: 1 });
  // Mon is refused and forgotten. Tue is lost, so Wed repeats it; that refusal drops the record
  // but keeps the entry, and Thu goes out as itself. Fri repeats the lost Thu, is stored and
  // clears the entry, so Sat starts anew.
  await sendOn('Mon', failures.refused);
  await sendOn('Tue', failures.lost);
  await sendOn('Wed', failures.refused);
  await sendOn('Thu', failures.lost);
  await sendOn('Fri', store);
  expect(submission.isOutdated()).toBe(false);
  await sendOn('Sat', store);
  expect(days).toEqual(['Mon', 'Tue', 'Tue', 'Thu', 'Thu', 'Sat']);
});
