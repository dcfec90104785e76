import { generateApiToken } from '#/utils/randomText';
import { isAccepted, isOrderSubmissionRepeat, isRefused, withNumericStatus } from './answers';

export type Submission = ReturnType<typeof createSubmission>;

/**
 * The storing of one record. Each attempt carries the same token, until the server has stored something with it: when
 * an answer was lost, the next attempt then stores nothing twice. It lives as long as what it stores; another record
 * needs another one, or the server takes it for the first.
 */
export function createSubmission() {
  let apiToken = generateApiToken();
  /**
   * By its contents, what went out with the token and wasn't refused: the server may have stored any of it. The next
   * attempt sends the same record, or its own where there is none.
   */
  const unheard = new Map<string, object | undefined>();
  let isOutdated = false;

  return {
    /**
     * `post` gets the record with its `api_token`; `status` comes back as a number. A record that is dated by the day
     * on which it goes out also tells its `contents` without that day: after midnight it is still the same one.
     */
    async send<Answer>(
      record: object,
      post: (body: Record<string, unknown>) => Promise<Answer>,
      contents = record,
    ): Promise<Answer> {
      const content = JSON.stringify(contents);
      const isKnown = unheard.has(content);
      const sent = unheard.get(content) ?? record;
      unheard.set(content, sent);
      isOutdated = false;
      const answer = withNumericStatus(await post({ ...sent, api_token: apiToken }));
      if (isAccepted(answer)) {
        isOutdated = isOrderSubmissionRepeat(answer) && unheard.size > 1;
        apiToken = generateApiToken();
        unheard.clear();
      } else if (isRefused(answer)) {
        // An earlier attempt with the same content may still have been stored, but its day may be what is refused.
        if (isKnown) unheard.set(content, undefined);
        else unheard.delete(content);
      }
      return answer;
    },
    /** The last answer was "stored", but it may be an earlier state, whose answer was lost. */
    isOutdated: () => isOutdated,
    /** Something went out of which nobody has heard: who leaves now reads the list again. */
    isUnheard: () => unheard.size > 0,
  };
}
