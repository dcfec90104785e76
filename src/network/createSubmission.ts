import { generateApiToken } from '#/utils/randomText';
import { isAccepted, isAnswered, isOrderSubmissionRepeat, isRefused } from './answers';

export type Submission = ReturnType<typeof createSubmission>;

/**
 * The storing of one record. Each attempt carries the same token, until the server has stored something with it: when
 * an answer was lost, the next attempt then stores nothing twice. It lives as long as what it stores; another record
 * needs another one, or the server takes it for the first.
 */
export function createSubmission() {
  let apiToken = generateApiToken();
  /** What went out with the token and wasn't refused: the server may have stored any of it. */
  const unheard = new Set<string>();
  let isOutdated = false;

  return {
    /** `post` gets the record with its `api_token`; `status` comes back as a number. */
    async send<Answer>(
      record: object,
      post: (body: Record<string, unknown>) => Promise<Answer>,
    ): Promise<Answer> {
      const content = JSON.stringify(record);
      const isKnown = unheard.has(content);
      unheard.add(content);
      isOutdated = false;
      const answer = withNumericStatus(await post({ ...record, api_token: apiToken }));
      if (isAccepted(answer)) {
        isOutdated = isOrderSubmissionRepeat(answer) && unheard.size > 1;
        apiToken = generateApiToken();
        unheard.clear();
      } else if (isRefused(answer) && !isKnown) {
        // An earlier attempt with the same content may still have been stored.
        unheard.delete(content);
      }
      return answer;
    },
    /** The last answer was "stored", but it may be an earlier state, whose answer was lost. */
    isOutdated: () => isOutdated,
    /** Something went out of which nobody has heard: who leaves now reads the list again. */
    isUnheard: () => unheard.size > 0,
  };
}

function withNumericStatus<Answer>(answer: Answer): Answer {
  return isAnswered(answer) ? { ...answer, status: Number(answer.status) } : answer;
}
