/**
 * Builds the HTML for signing in and signing out as plain strings, without sending anything. Both
 * pages wrap their links in the same frame, and each link carries the parameters of the incoming
 * request plus the choice made, so nothing has to be remembered between page and answer. Names,
 * job titles and addresses are escaped before they go into the markup.
 */
export interface SamplePerson {
  username: string
  name: string
  jobTitle: string
}

const style = `
  body { margin: 0; background: #f3f5f8; color: #1c2733; font: 18px/1.4 system-ui, sans-serif }
  header { padding: 20px; background: #00346c; color: #fff; font-size: 22px; font-weight: 600 }
  main { max-width: 480px; margin: 0 auto; padding: 20px }
  a { display: block; margin: 12px 0; padding: 14px 18px; border-radius: 10px; background: #fff; color: #00346c;
      text-decoration: none; font-weight: 600; box-shadow: 0 1px 3px #0003 }
  a small { display: block; color: #4a5866; font-weight: 400 }
  a:focus-visible { outline: 3px solid #00346c }
  #cancel { background: none; box-shadow: none; text-align: center }`

/** People can change their names: they are shown as text, never as markup. */
const plain = (text: string) => text.replace(/[&<>"']/g, (letter) => `&#${letter.charCodeAt(0)};`)

/**
 * Inserts title and content unescaped, so callers must escape whatever is not fixed text.
 */
const frame = (title: string, content: string) => `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${title}</title>
<style>${style}</style>
<header>Sample fleet</header>
<main>${content}</main>
</html>`

export const signOutPage = (request: URLSearchParams) => {
  const link = (confirmed: boolean, text: string) => {
    // Copies the entries, since appending to the shared request would leave confirmed=true in the
    // second link too.
    const query = new URLSearchParams([...request, ['confirmed', String(confirmed)]])
    // Escaping turns a=1&confirmed=true into a=1&#38;confirmed=true, which the browser reads back
    // as the original query.
    return `<a href="/connect/endsession?${plain(String(query))}">${text}</a>`
  }
  return frame('Sign out', `<p>Do you want to sign out?</p>${link(true, 'Yes')}${link(false, 'No, stay signed in')}`)
}

/** Whoever signs in chooses a person; the sample service knows no passwords. */
export const signInPage = (people: SamplePerson[], request: URLSearchParams, cancelled: string) => {
  const link = ({ username, name, jobTitle }: SamplePerson) => {
    const query = new URLSearchParams([...request, ['person', username]])
    return `<a href="/connect/authorize?${plain(String(query))}">${plain(name)}<small>${plain(jobTitle)}</small></a>`
  }
  // Needs an absolute address, else URL throws. The browser delivers the message only to an opener
  // of this origin.
  const opener = JSON.stringify(new URL(cancelled).origin)
  // With an opener, Cancel posts a message and returning false stops the navigation; without one,
  // the link is simply followed.
  return frame(
    'Sign in',
    `<p>Who is signing in?</p>
  ${people.map(link).join('\n  ')}
  <a id="cancel" href="${plain(cancelled)}">Cancel</a>
  <script>
    if (window.opener) document.getElementById('cancel').onclick = () => {
      window.opener.postMessage({ action: 'login-cancel' }, ${opener})
      return false
    }
  </script>`,
  )
}
