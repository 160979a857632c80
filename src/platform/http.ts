import { isNative } from './device'
import { timeoutSignal } from './timeout'

export interface HttpRequest {
  method: 'GET' | 'POST'
  url: string
  headers: Record<string, string>
  body?: string
  /** In milliseconds, for the whole exchange. */
  timeout: number
}

export interface HttpAnswer {
  status: number
  text: string
  /** The cookies that the answer sets, each as "name=value". */
  cookies: string[]
}

/** Rejects when no answer came: time-out, connection refused, no route. */
export function sendHttp(request: HttpRequest): Promise<HttpAnswer> {
  // The session record joins its cookies with commas; a server expects semicolons.
  const Cookie = (request.headers.Cookie ?? '').replaceAll(',', '; ')
  const prepared = { ...request, headers: { ...request.headers, Cookie } }
  return isNative ? sendFromPhone(prepared) : sendFromBrowser(prepared)
}

/*
 * Page script may neither send `Cookie` nor read `Set-Cookie`. So the browser build talks to the server that it
 * was loaded from, and that one translates: the header `x-cookie` takes the place of `Cookie` (also when it is
 * empty), and the cookies of the answer come back in `x-set-cookie`, a JSON array of "name=value" texts.
 */
async function sendFromBrowser({ method, url, headers, body, timeout }: HttpRequest): Promise<HttpAnswer> {
  const { Cookie, ...others } = headers
  const response = await fetch(url, {
    method,
    headers: { ...others, 'x-cookie': Cookie! },
    body,
    credentials: 'omit',
    signal: timeoutSignal(timeout),
  })
  return {
    status: response.status,
    text: await response.text(),
    cookies: JSON.parse(response.headers.get('x-set-cookie') ?? '[]'),
  }
}

async function sendFromPhone({ method, url, headers, body, timeout }: HttpRequest): Promise<HttpAnswer> {
  const { CapacitorHttp } = await import('@capacitor/core')
  let timer: ReturnType<typeof setTimeout> | undefined
  // The plugin's own limits start anew with every piece that arrives.
  const tooLate = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('timeout')), timeout)
  })
  const sending = CapacitorHttp.request({
    method,
    url,
    headers,
    data: body,
    connectTimeout: timeout,
    readTimeout: timeout,
    responseType: 'text',
  })
  const answer = await Promise.race([sending, tooLate]).finally(() => clearTimeout(timer))
  const setCookie = Object.entries(answer.headers).find(([name]) => name.toLowerCase() === 'set-cookie')?.[1]
  return {
    status: answer.status,
    // What calls itself JSON has been parsed on the way.
    text: typeof answer.data === 'string' ? answer.data : JSON.stringify(answer.data),
    cookies: splitCookies(setCookie),
  }
}

/** The phone joins several Set-Cookie headers with commas; dates inside them hold commas too. */
export const splitCookies = (joined = '') =>
  joined
    .split(/,\s*(?=[^\s;,=]+=)/)
    .map((cookie) => cookie.split(';')[0]!.trim())
    .filter(Boolean)
