import { isNative } from './device'
import { toDataUrl, type LocalFile } from './media'
import { timeoutSignal } from './timeout'

/** Posts a file as the only field of a form. Rejects when no answer came. */
export async function sendFile(url: string, { name, blob }: LocalFile, timeout: number) {
  if (!isNative) {
    const body = new FormData()
    body.append('file', blob, name)
    const signal = timeoutSignal(timeout)
    const response = await fetch(url, { method: 'POST', body, credentials: 'omit', signal })
    return { status: response.status, text: await response.text() }
  }
  const { CapacitorHttp } = await import('@capacitor/core')
  const content = await toDataUrl(blob)
  const file = {
    key: 'file',
    type: 'base64File',
    value: content.slice(content.indexOf(',') + 1),
    contentType: blob.type,
    // The phone writes it into the form as it stands.
    fileName: encodeURIComponent(name),
  }
  const { status, data } = await CapacitorHttp.request({
    method: 'POST',
    url,
    headers: { 'Content-Type': 'multipart/form-data' },
    data: [file],
    dataType: 'formData',
    responseType: 'text',
    connectTimeout: timeout,
    readTimeout: timeout,
  })
  return { status, text: typeof data === 'string' ? data : JSON.stringify(data) }
}
