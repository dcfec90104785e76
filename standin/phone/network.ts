/*
 * Carries out the app's requests with `fetch` and reports on them through `emit`. `sendRequest`
 * starts `send` and returns at once; the app then hears of the response, its data and the end,
 * matched by the request's id. `requests` keeps a record of what was sent, while `running` holds
 * an abort controller for each request that hasn't ended.
 */
import type { SentRequest } from './Phone';
import type { AnyFunction } from './realm';

/**
 * With a `string` it is a plain field, without one a file.
 */
interface FormPart {
  fieldName: string;
  string?: string;
  name?: string;
}

/**
 * If both are given, `formData` wins.
 */
interface RequestData {
  string?: string;
  formData?: FormPart[];
}

/** The phone's network, which tells React Native of each answer by events. */
export function createNetwork(emit: (event: string, payload: unknown) => void) {
  const requests: SentRequest[] = [];
  const running = new Map<number, AbortController>();

  async function send(
    method: string,
    url: string,
    id: number,
    headers: [string, string][],
    data: RequestData,
    responseType: string,
    isIncremental: boolean,
    timeout: number,
  ): Promise<void> {
    const abort = new AbortController();
    running.set(id, abort);
    // Recorded before fetching, so requests that fail are listed too.
    requests.push({ method, url, body: data.formData ? fieldsOf(data.formData) : (data.string ?? '') });
    // A timeout of 0 sets no limit. Otherwise it also covers reading the body, since the signal
    // stays in force until then.
    const signals = timeout > 0 ? [abort.signal, AbortSignal.timeout(timeout)] : [abort.signal];
    try {
      const answer = await fetch(url, {
        method,
        // A form brings its own type, with the mark between its parts.
        headers: headers.filter(([name]) => !data.formData || name.toLowerCase() !== 'content-type'),
        body: data.formData ? formOf(data.formData) : data.string || undefined,
        signal: AbortSignal.any(signals),
      });
      emit('didReceiveNetworkResponse', [id, answer.status, Object.fromEntries(answer.headers), url]);
      // Only text is passed on in pieces; other types are read whole and sent as one event.
      if (isIncremental && responseType === 'text') await passOn(id, answer);
      else emit('didReceiveNetworkData', [id, await contentOf(answer, responseType)]);
      emit('didCompleteNetworkResponse', [id, null]);
    } catch (error) {
      const { name, message } = error as Error;
      // A failure ends in the same event as a success, with a message in place of null. Running
      // out of time is told by the error's name, which sets it apart from an abort.
      emit('didCompleteNetworkResponse', [id, name === 'TimeoutError' ? 'timeout' : message]);
    }
    // Comes after the last event, so `isRunning` stays true while that is being handled.
    running.delete(id);
  }

  /** Piece by piece, as it comes. */
  async function passOn(id: number, answer: Response): Promise<void> {
    const decoder = new TextDecoder();
    for await (const piece of answer.body ?? []) {
      // A character whose bytes are split between two pieces is held back until the rest arrives.
      emit('didReceiveNetworkIncrementalData', [id, decoder.decode(piece, { stream: true }), 0, 0]);
    }
  }

  const module: Record<string, AnyFunction> = {
    sendRequest: (...request: Parameters<typeof send>) => {
      void send(...request);
    },
    // An id that is unknown or has ended is ignored.
    abortRequest: (id: number) => running.get(id)?.abort(),
  };
  return {
    module,
    requests,
    isRunning: () => running.size > 0,
    stop(): void {
      // Entries leave the map as each `send` winds up, so `isRunning` can still be true just after
      // this.
      for (const abort of running.values()) abort.abort();
    },
  };
}

async function contentOf(answer: Response, responseType: string): Promise<string> {
  if (responseType !== 'base64') return answer.text();
  // Events carry the content as a string, so binary data travels as base64.
  return Buffer.from(await answer.arrayBuffer()).toString('base64');
}

/** Of a file its name stands for the content. */
const fieldsOf = (parts: FormPart[]) =>
  Object.fromEntries(parts.map(({ fieldName, string, name = 'file' }) => [fieldName, string ?? name]));

function formOf(parts: FormPart[]): FormData {
  const form = new FormData();
  for (const { fieldName, string, name = 'file' } of parts) {
    // A file named `a.jpg` is sent with the text `a.jpg` as its content, in line with `fieldsOf`.
    if (string === undefined) form.append(fieldName, new Blob([name]), name);
    else form.append(fieldName, string);
  }
  return form;
}
